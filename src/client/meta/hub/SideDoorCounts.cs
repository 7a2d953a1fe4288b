using Zorth.Client.Accounts;
using Zorth.Client.Social.Chats;
using Zorth.Client.Social.Guilds;
using Zorth.Client.Ui;
using Zorth.Engine;

namespace Zorth.Client.Meta.Hub;

/// <summary>What waits behind the side bar's doors to post and raffle, as badge and in words. It stands where it is awake while the bar is closed, since the bar's button counts them too.</summary>
public sealed class SideDoorCounts : Behaviour
{
    [Bound] private CountBubble m_post = null!;
    [Bound] private CountBubble m_raffle = null!;
    [Bound] private TextLocalizer m_postState = null!;
    [Bound] private TextLocalizer m_raffleState = null!;
    private int m_letters = -1;

    protected override void OnEnable()
    {
        GuildUI.FollowNews(this, CountTurns);
        // Whoever comes from the wheel has seen it.
        this.Listen(HubView.OnHubVisibilityChanged, _ => CountTurns());
        CountTurns();
    }

    private void CountTurns()
    {
        var waits = !Account.Current.IsInTutorial && GuildUI.ShowRaffleNotification();
        m_raffle.Count = waits ? 1 : 0;
        m_raffleState.TextID = waits ? "MI_TURN_READY" : "";
    }

    protected override void OnUpdate()
    {
        if (ChatController.Instance is not { } chat)
            return;
        if (chat.UnreadInboxCount is var unread && unread != m_post.Count)
            m_post.Count = unread;
        if (chat.InboxCount is var letters && letters != m_letters)
            m_postState.SetTextAndArguments((m_letters = letters) == 0 ? "MI_POST_EMPTY" : "MI_POST_WAITING", letters);
    }
}
