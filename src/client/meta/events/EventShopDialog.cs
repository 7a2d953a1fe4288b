/*
 * Runs the shop for one event, in which each pack is a copy of m_row. Create stores the event and
 * calls Prepare, which chooses between the ticket and key data and hands the chosen texts,
 * resource and packs to Fill. While the dialog is enabled, an update of the event rebuilds the
 * packs or closes the dialog, and a change of resources refreshes the balance. ShowBalance
 * compares with m_shownBalance to tell a gain from a mere refresh.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Proto;

namespace Zorth.Client.Meta.Events;

/// <summary>Sells tickets for an event's battles, or keys for its rewards.</summary>
public sealed class EventShopDialog : Dialog
{
    private const float Narrow = 1500, Beside = 110, PerPack = 476;

    [Bound] private TextLocalizer m_title = null!;
    [Bound] private TextLocalizer m_fluff = null!;
    [Bound] private ResourceIcon m_icon = null!;
    [Bound] private SceneObject m_next = null!;
    [Bound] private TextLocalizer m_freeTimerText = null!;
    [Bound] private CountdownTimer m_freeTimer = null!;
    [Bound] private SceneObject m_layoutRoot = null!;
    [Bound] private EventShopPurchasable m_row = null!;

    /// <summary>The player's balance. For keys it has an animation when it grows.</summary>
    [Bound] private Animator? m_balance;
    [Bound] private PriceLabel? m_have;
    [Bound] private Label? m_gain;
    private ResourceType.Type m_type;
    private int m_shownBalance;
    private TimedEvent m_event = null!;
    private bool m_sellsKeys;

    /// <param name="keys">Whether to sell keys, if the event has both keys and tickets.</param>
    public static EventShopDialog Create(TimedEvent timedEvent, bool keys = false) => Create(nameof(EventShopDialog), timedEvent, keys);

    /// <summary>Sells a refill of tickets, for events that allow it only when the player has none left.</summary>
    public static EventShopDialog CreateRefill(TimedEvent timedEvent) => Create("EventShopRefillDialog", timedEvent, false);

    private static EventShopDialog Create(string template, TimedEvent timedEvent, bool keys)
    {
        var dialog = GetInstance<EventShopDialog>(DialogAssets.Require(template));
        (dialog.m_event, dialog.m_sellsKeys) = (timedEvent, keys);
        // No balance exceeds this, so the ShowBalance call in Fill records the balance without
        // announcing all of it as a gain.
        dialog.m_shownBalance = int.MaxValue;
        dialog.Prepare();
        return dialog;
    }

    protected override void OnEnable()
    {
        this.Listen(EventController.EventUpdated, EventUpdated);
        this.Listen(EventController.EventRemoved, EventRemoved);
        this.Listen(ZorthResources.OnChanged, _ => ShowBalance());
        ShowBalance();
    }

    private void EventUpdated(TimedEvent timedEvent)
    {
        if (timedEvent != m_event)
            return;
        // Tickets are sold only while the event is active; a shop for keys stays open in the other
        // states and is refilled.
        if (!m_sellsKeys && m_event.State != EventState.State.ACTIVE)
            Close();
        else
            Prepare();
    }

    private void EventRemoved(uint id)
    {
        if (id == m_event.EventID)
            Close();
    }

    private void Prepare()
    {
        var spending = m_event.ClientData.spending_data;
        var tickets = m_sellsKeys ? null : spending?.ticket_spending;
        // An event without ticket data turns this into a shop for keys, whatever the caller asked
        // for. The choice is kept, so EventUpdated and ShowBalance follow it too.
        m_sellsKeys = tickets == null;
        m_layoutRoot.DestroyChildren();
        // The countdown to the next free ticket needs a running timer and a balance below
        // free_cap; at the cap it is hidden.
        m_next.Active = tickets != null && m_event.TicketTimerFrame != null && ZorthResources.Get(tickets.ticket_resource) < tickets.free_cap;
        if (tickets != null)
        {
            m_freeTimerText.SetTextAndArguments(tickets.shop_next_free_text);
            m_freeTimer.TargetFrame = m_event.TicketTimerFrame ?? 0;
            Fill(tickets.shop_title, tickets.shop_fluff, tickets.ticket_resource, tickets.purchasables, tickets.refill);
        }
        else if (spending?.key_spending is { } keys)
        {
            Fill(keys.shop_title, keys.shop_fluff, keys.key_resource, keys.purchasables, false);
        }
    }

    private void ShowBalance()
    {
        var balance = ZorthResources.Get(m_type);
        // A balance that fell or stayed equal is only recorded. With 5 shown and 8 now, the label
        // reads +3.
        if (balance > m_shownBalance && m_sellsKeys)
        {
            m_gain?.Text = $"+{balance - m_shownBalance}";
            m_balance?.SetTrigger("leap");
        }
        m_shownBalance = balance;
        m_balance?.Object.Active = m_sellsKeys;
        m_have?.Prepare(balance, m_type, overrideColor: true, showIconWhenZero: true);
    }

    private void Fill(string title, string fluff, ResourceType.Type type, List<EventClientData.Purchasable> goods, bool closesDialog)
    {
        m_title.SetTextAndArguments(title);
        m_fluff.SetTextAndArguments(fluff);
        m_icon.Prepare(type);
        m_type = type;
        // ShowBalance reads m_type, so the type has to be set before this call.
        ShowBalance();
        // The dialog grows with the number of packs but not below Narrow: two packs need 110 + 2 *
        // 476 = 1062 and get 1500, three get 1538.
        Object.Rect.SizeDelta = Object.Rect.SizeDelta with { X = Math.Max(Narrow, Beside + goods.Count * PerPack) };
        foreach (var good in goods)
            m_row.Object.Copy(m_layoutRoot).Require<EventShopPurchasable>().Prepare(m_event, good, type, closesDialog);
        // Highlights the largest pack.
        if (m_layoutRoot.GetAllInChildren<EventShopPurchasable>().MaxBy(pack => pack.Amount) is { } best && goods.Count > 1)
            best.ShowAsBest();
    }
}
