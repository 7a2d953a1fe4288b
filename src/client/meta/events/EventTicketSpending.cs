using Zorth.Client.Accounts;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Proto;

namespace Zorth.Client.Meta.Events;

/// <summary>How many battles of an event the player may still fight, and the way to more.</summary>
public sealed class EventTicketSpending : Behaviour
{
    [Bound] private PriceLabel m_resourceLabel = null!;
    [Bound] private SceneObject m_plusIcon = null!;

    /// <summary>On the battle button: what a battle takes.</summary>
    [Bound] private ResourceIcon m_battleButtonResourceIcon = null!;
    private TimedEvent? m_event;

    private EventClientData.TicketSpending Tickets => m_event!.ClientData.spending_data!.ticket_spending;

    protected override void OnEnable()
    {
        this.Listen(ZorthResources.OnChanged, Changed);
        if (m_event != null)
            Prepare(m_event);
    }

    private void Changed(ResourceType.Type type)
    {
        if (m_event != null)
            Prepare(m_event);
    }

    public void Prepare(TimedEvent timedEvent)
    {
        m_event = timedEvent;
        if (timedEvent.ClientData.spending_data?.ticket_spending is not { } tickets)
            return;
        m_resourceLabel.Prepare(ZorthResources.Get(tickets.ticket_resource), tickets.ticket_resource, overrideColor: true, showIconWhenZero: true);
        m_plusIcon.Active = !tickets.refill;
        m_battleButtonResourceIcon.Prepare(tickets.ticket_resource, true);
    }

    public bool CanGoToBattle() => ZorthResources.Get(Tickets.ticket_resource) > 0;

    /// <summary>Where tickets are only refilled, there is nothing to buy while some are left.</summary>
    public void OnClick()
    {
        if (!Tickets.refill || !CanGoToBattle())
            OpenInfo();
    }

    public void OpenInfo() => (Tickets.refill && m_event!.State == EventState.State.ACTIVE ? EventShopDialog.CreateRefill(m_event) : EventShopDialog.Create(m_event!)).Show();
}
