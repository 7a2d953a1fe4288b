using Zorth.Engine;
using Zorth.Social;
using Zorth.UI;

namespace Zorth.Meta;

/// <summary>The badges of the side bar's doors to post and raffle. It stands where it is awake while the bar is closed, since the bar's button counts them too.</summary>
public sealed class SideDoorCounts : Behaviour
{
    [Bound] private CountBubble m_post = null!;
    [Bound] private CountBubble m_raffle = null!;

    protected override void OnEnable()
    {
        GuildUI.FollowNews(this, CountTurns);
        // Whoever comes from the wheel has seen it.
        this.Listen(HubView.OnHubVisibilityChanged, _ => CountTurns());
        CountTurns();
    }

    private void CountTurns() => m_raffle.Count = !Account.Current.IsInLesson && GuildUI.ShowRaffleNotification() ? 1 : 0;

    protected override void OnUpdate()
    {
        if (ChatController.Instance?.UnreadPost is { } letters && letters != m_post.Count)
            m_post.Count = letters;
    }
}
