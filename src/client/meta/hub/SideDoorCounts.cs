using Zorth.Client.Accounts;
using Zorth.Client.Social.Chats;
using Zorth.Client.Social.Guilds;
using Zorth.Client.Ui;
using Zorth.Engine;

namespace Zorth.Client.Meta.Hub;

/// <summary>
/// Updates the badges and texts of the side bar's buttons to the inbox and the raffle. It is on an object that stays enabled while the bar is closed,
/// because the bar's own button shows their sum.
/// </summary>
public sealed class SideDoorCounts : Behaviour
{
    [Bound] private CountBubble m_post = null!;
    [Bound] private CountBubble m_raffle = null!;
    [Bound] private TextLocalizer m_postState = null!;
    [Bound] private TextLocalizer m_raffleState = null!;
    private int m_messages = -1;

    protected override void OnEnable()
    {
        GuildUI.FollowNews(this, UpdateRaffle);
        // Opening the raffle removes its badge.
        this.Listen(HubView.OnHubVisibilityChanged, _ => UpdateRaffle());
        UpdateRaffle();
    }

    private void UpdateRaffle()
    {
        var canDraw = !Account.Current.IsInTutorial && GuildUI.ShowRaffleNotification();
        m_raffle.Count = canDraw ? 1 : 0;
        m_raffleState.TextID = canDraw ? "MI_TURN_READY" : "";
    }

    protected override void OnUpdate()
    {
        if (ChatController.Instance is not { } chat)
            return;
        if (chat.UnreadInboxCount is var unread && unread != m_post.Count)
            m_post.Count = unread;
        if (chat.InboxCount is var messages && messages != m_messages)
            m_postState.SetTextAndArguments((m_messages = messages) == 0 ? "MI_POST_EMPTY" : "MI_POST_WAITING", messages);
    }
}
