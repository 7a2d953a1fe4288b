using Zorth.Client.Social.Players;
using Zorth.Client.Ui;
using Zorth.Engine;

namespace Zorth.Client.Social.Chats;

/// <summary>A short note about a guild member, who has joined or left or has a new role, for example. A click opens the member's profile.</summary>
public sealed class SystemChatMessage : ChatMessage
{
    [Bound] private TextLocalizer m_message = null!;
    private uint? m_id;

    public void Prepare(long timestamp, string msg, uint? id, params object?[] args)
    {
        m_id = id;
        m_message.SetTextAndArguments(msg, args);
        Prepare(timestamp);
    }

    public void OpenPlayerInfoDialog()
    {
        if (m_id is { } id)
            People.Show(id);
    }
}
