/*
 * Fills the pictures, name and description from the event's client data and shows its top rewards
 * in one of two ways: as icons directly in this part, or behind a button that opens their own
 * dialog. Prepare must run before a click on that button, which uses the stored event.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Items;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Rules.Match;

namespace Zorth.Client.Meta.Events;

/// <summary>The upper part of an event's dialogs: its pictures, its game mode and its best rewards.</summary>
public sealed class EventGameModeInfo : Behaviour
{
    [Bound] private Image m_icon = null!;
    [Bound] private Image m_topBackground = null!;
    [Bound] private Image m_bottomBackground = null!;
    [Bound] private Image m_gradient = null!;
    [Bound] private TextLocalizer m_name = null!;
    [Bound] private TextLocalizer m_description = null!;
    [Bound] private SceneObject m_topRewardsGroup = null!;
    [Bound] private SceneObject m_topRewardsRoot = null!;
    [Bound] private SceneObject m_topRewardsButton = null!;
    private TimedEvent? m_event;

    public void Prepare(TimedEvent timedEvent)
    {
        m_event = timedEvent;
        m_topRewardsButton.Active = timedEvent.UseTopRewardsDialog;
        var data = timedEvent.ClientData;
        UIUtils.SetSprite(m_icon, data.event_icon);
        UIUtils.SetSprite(m_topBackground, data.top_background);
        UIUtils.SetSprite(m_bottomBackground, data.bottom_background);
        UIUtils.SetSprite(m_gradient, data.gradient);
        // Some events have no game mode of their own.
        m_name.SetTextAndArguments(data.game_mode_data?.arena_rules.GetGameModeName() ?? data.event_name);
        m_description.SetTextAndArguments(data.game_mode_data?.description);
        // Hidden if there are no top rewards or if the button leads to them, so both ways are
        // never shown together.
        m_topRewardsGroup.Active = timedEvent.TopRewards.Count > 0 && !timedEvent.UseTopRewardsDialog;
        // Prepare can run again for another event, and without this the old icons would stay
        // beside the new ones.
        m_topRewardsRoot.DestroyChildren();
        foreach (var reward in m_topRewardsGroup.Active ? timedEvent.TopRewards : [])
        {
            // A reward for which no icon can be made is left out; the others still appear.
            if (BaseItemIcon.Create(reward.Reward) is not { } icon)
                continue;
            icon.DisableDragging();
            icon.OpenInfoFromClick(ItemInfoDialog.Mode.View);
            icon.Object.SetParent(m_topRewardsRoot);
        }
    }

    public void TopRewardsClicked() => EventTopRewardsDialog.Create(m_event!).Show();
}
