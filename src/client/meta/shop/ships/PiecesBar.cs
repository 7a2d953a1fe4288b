using Zorth.Client.Accounts;
using Zorth.Client.Platform;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Shops;

/// <summary>Shows how many of a ship's pieces the player has, and how many it costs. Hidden for ships that cost something else.</summary>
public sealed class PiecesBar : Behaviour
{
    [Bound] private ResourceIcon m_icon = null!;
    [Bound] private Label m_count = null!;
    [Bound] private Gauge m_bar = null!;
    private ResourceType.Type m_type;

    public static bool IsPaidInPieces(ShipRow ship) => !string.IsNullOrEmpty(StaticData.Resources.SingleOrDefault(row => row.ResourceID == ship.BuyCurrency)?.ShipID);

    public void Prepare(ShipRow? ship)
    {
        Object.Active = ship != null && IsPaidInPieces(ship);
        if (!Object.Active)
            return;
        var (held, price) = (ZorthResources.Get(ship!.BuyCurrency), ship.BuyPrice);
        m_type = ship.BuyCurrency;
        m_icon.Prepare(m_type);
        m_count.Text = $"{held} / {price}";
        m_count.Colour = Colour.Parse(held >= price ? "gain" : "cream");
        m_bar.Value = Math.Clamp(held / Math.Max(1f, price), 0, 1);
    }

    /// <summary>Opens information about the pieces. If the law on payment services applies, shows how many of them were bought.</summary>
    public void Clicked() => Doors.Open(PaymentServices.IsPaymentServicesActApplicable ? "currency-balance" : "resource", m_type);
}
