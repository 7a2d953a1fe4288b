using Zorth.Client.Social.Players;
using Zorth.Client.Ui;
using Zorth.Engine;

namespace Zorth.Client.Social.Chats;

/// <summary>Who came, went or rose in the guild, in a small pill.</summary>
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
