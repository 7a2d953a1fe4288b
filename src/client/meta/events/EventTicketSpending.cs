using Zorth.Client.Accounts;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Proto;

namespace Zorth.Client.Meta.Events;

/// <summary>Shows how many tickets for an event's battles the player has. A click opens the shop for more.</summary>
public sealed class EventTicketSpending : Behaviour
{
    [Bound] private PriceLabel m_resourceLabel = null!;
    [Bound] private SceneObject m_plusIcon = null!;

    /// <summary>The ticket's icon on the battle button.</summary>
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

    /// <summary>Opens the shop. If there are only refills, not before all tickets are used.</summary>
    public void OnClick()
    {
        if (!Tickets.refill || !CanGoToBattle())
            OpenInfo();
    }

    public void OpenInfo() => (Tickets.refill && m_event!.State == EventState.State.ACTIVE ? EventShopDialog.CreateRefill(m_event) : EventShopDialog.Create(m_event!)).Show();
}
