using Zorth.Client.Ui;
using Zorth.Engine;

namespace Zorth.Client.Social.Chats;

/// <summary>Shows the number of messages in the inbox at its top.</summary>
public sealed class WaitingPost : Behaviour
{
    [Bound] private ChatWindow m_window = null!;
    private int m_shown = -1;

    protected override void OnUpdate()
    {
        if (m_window.MessageCount == m_shown)
            return;
        m_shown = m_window.MessageCount;
        Require<TextLocalizer>().SetTextAndArguments(m_shown == 0 ? "MI_POST_EMPTY" : "MI_POST_WAITING", m_shown);
    }
}
