using Zorth.Data;
using Zorth.Engine;
using Zorth.Net;
using Zorth.Platform;
using Zorth.Proto;
using Zorth.UI;

namespace Zorth.Meta;

/// <summary>A pack of tickets or keys with its price.</summary>
public sealed class EventShopPurchasable : Behaviour
{
    [Bound] private SceneObject m_iconRoot = null!;
    [Bound] private Image m_icon = null!;
    [Bound] private Image m_glow = null!;
    [Bound] private Label m_count = null!;
    [Bound] private PriceLabel m_price = null!;
    private TimedEvent m_event = null!;
    private EventClientData.Purchasable m_purchasable = null!;
    private ResourceType.Type m_good;
    private bool m_closes;

    private Tables.Price Price => new(m_purchasable.cost_currency, (int)m_purchasable.cost);

    public void Prepare(TimedEvent timedEvent, EventClientData.Purchasable purchasable, ResourceType.Type good, bool closes)
    {
        (m_event, m_purchasable, m_good, m_closes) = (timedEvent, purchasable, good, closes);
        UIUtils.SetSprite(m_icon, purchasable.icon);
        var glow = purchasable.glow_colour;
        m_glow.Colour = new Colour((glow >> 24) / 255f, (glow >> 16 & 255) / 255f, (glow >> 8 & 255) / 255f, (glow & 255) / 255f);
        m_iconRoot.Transform.LocalScale = new System.Numerics.Vector3(purchasable.icon_scaleSpecified ? purchasable.icon_scale : 1);
        m_count.Text = StringUtils.ToStringWithThousandSeparators((ulong)purchasable.ticket_amount);
        m_price.Prepare(Price, overrideColor: true);
    }

    public void BuyClicked()
    {
        if (!PaymentServices.IsPaymentServicesActApplicable)
        {
            Buy();
            return;
        }
        // Where the law asks for it, the price is shown with the notice first.
        var dialog = ConfirmationDialog.Create();
        dialog.SetTitle("MT_BUY_BATTLE_COINS");
        dialog.ShowPrice(true);
        dialog.Price?.Prepare(Price, overrideColor: true);
        dialog.SetOk(() =>
        {
            dialog.Pop();
            Buy();
        });
        dialog.Show();
    }

    private void Buy() => ZorthResources.Spend(() =>
    {
        RealtimeConnection.Send(new BuyEventTickets { event_id = m_event.EventID, bundle_index = m_purchasable.bundle_index });
        EffectController.Instance?.Spawn(m_good, CanvasCameras.ToScreen(m_icon.Object.Transform.Position, null), m_purchasable.ticket_amount);
        ZorthResources.Add(m_good, (int)m_purchasable.ticket_amount, true, true);
        if (m_closes)
            DialogManager.Instance?.PopDialog();
    }, null, Price);
}
