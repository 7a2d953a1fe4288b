/*
 * Displays the player's balance of an event's key resource, refreshed on activation, on Prepare
 * and on resource changes.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;

namespace Zorth.Client.Meta.Events;

/// <summary>Shows how many of an event's keys the player has. A click opens the shop for more.</summary>
public sealed class EventKeySpending : Behaviour
{
    [Bound] private PriceLabel m_resourceLabel = null!;
    private TimedEvent? m_event;

    protected override void OnEnable()
    {
        this.Listen(ZorthResources.OnChanged, Changed);
        Refresh();
    }

    /// <summary>
    /// The type is ignored: a change of another resource just draws the same number again.
    /// </summary>
    private void Changed(ResourceType.Type type) => Refresh();

    public void Prepare(TimedEvent timedEvent)
    {
        m_event = timedEvent;
        Refresh();
    }

    private void Refresh()
    {
        // Does nothing before Prepare has set an event, or if that event has no key spending.
        if (m_event?.ClientData.spending_data?.key_spending is { } keys)
            m_resourceLabel.Prepare(ZorthResources.Get(keys.key_resource), keys.key_resource, overrideColor: true, showIconWhenZero: true);
    }

    public void OnClick() => EventShopDialog.Create(m_event!, true).Show();
}
