using Zorth.Engine;
using Zorth.Tables;
using Zorth.UI;

namespace Zorth.Meta;

/// <summary>How many of a ship's pieces the player has of those that she costs. Hidden for ships that cost something else.</summary>
public sealed class PiecesBar : Behaviour
{
    [Bound] private ResourceIcon m_icon = null!;
    [Bound] private Label m_count = null!;
    [Bound] private Gauge m_bar = null!;

    public static bool IsPaidInPieces(ShipRow ship) => !string.IsNullOrEmpty(StaticData.Resources.SingleOrDefault(row => row.ResourceID == ship.BuyCurrency)?.ShipID);

    public void Prepare(ShipRow? ship)
    {
        Object.Active = ship != null && IsPaidInPieces(ship);
        if (!Object.Active)
            return;
        var (held, price) = (ZorthResources.Get(ship!.BuyCurrency), ship.BuyPrice);
        m_icon.Prepare(ship.BuyCurrency);
        m_count.Text = $"{held} / {price}";
        m_count.Colour = Colour.Parse(held >= price ? "gain" : "cream");
        m_bar.Value = Math.Clamp(held / Math.Max(1f, price), 0, 1);
    }
}
