using Zorth.Engine;

namespace Zorth.Client.Social.Chats;

/// <summary>Base of messages about the guild's quests and boosts. A click opens the page where the player can claim something.</summary>
public abstract class GuildNotice : ChatMessage, IPointerClick
{
    [Bound] private Label? m_sender;

    /// <summary>The name of the door that a click opens.</summary>
    protected abstract string Door { get; }

    public void Prepare(string? username, long timestamp_utc)
    {
        m_sender?.Text = username ?? "";
        Prepare(timestamp_utc);
    }

    public void OnPointerClick(PointerEvent e)
    {
        ChatUI.Instance?.CloseClicked();
        if (Doors.Exists(Door))
            Doors.Open(Door);
    }
}

/// <summary>Tells that a member has given a boost to the whole guild.</summary>
public sealed class ShareQuestBoostMessage : GuildNotice
{
    protected override string Door => "guild-boosts";
}

/// <summary>Tells that a member has completed a quest of the guild.</summary>
public sealed class QuestCompletionMessage : GuildNotice
{
    protected override string Door => "guild-quests";
}

/// <summary>Tells that the guild has completed all quests of a board.</summary>
public sealed class QuestBoardCompletionMessage : GuildNotice
{
    protected override string Door => "guild-quests";
}
