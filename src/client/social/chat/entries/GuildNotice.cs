using Zorth.Engine;

namespace Zorth.Client.Social.Chats;

/// <summary>Good news of the guild; a tap leads to what it is about.</summary>
public abstract class GuildNotice : ChatMessage, IPointerClick
{
    [Bound] private Label? m_sender;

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

/// <summary>Somebody gave a boost to all.</summary>
public sealed class ShareQuestBoostMessage : GuildNotice
{
    protected override string Door => "guild-boosts";
}

/// <summary>Somebody finished a quest of the guild.</summary>
public sealed class QuestCompletionMessage : GuildNotice
{
    protected override string Door => "guild-quests";
}

/// <summary>The guild finished a whole board.</summary>
public sealed class QuestBoardCompletionMessage : GuildNotice
{
    protected override string Door => "guild-quests";
}
