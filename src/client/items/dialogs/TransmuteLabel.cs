using Zorth.Engine;
using Zorth.Rules.Items;

namespace Zorth.Client.Items;

/// <summary>Shows the item that a trade costs, like a price.</summary>
public sealed class TransmuteLabel : Behaviour
{
    [Bound] private ItemIcon m_icon = null!;
    [Bound] private Label m_price = null!;
    private bool m_overrideColor;

    public InventoryItem? Cost { get; private set; }

    /// <param name="overrideColor">Whether the text keeps its current colour instead of becoming white.</param>
    public void Prepare(InventoryItem cost, bool overrideColor)
    {
        (Cost, m_overrideColor) = (cost, overrideColor);
        Refresh(cost);
    }

    protected override void OnEnable()
    {
        if (Cost != null)
            Refresh(Cost);
    }

    private void Refresh(InventoryItem cost)
    {
        m_icon.Prepare(cost.ItemData);
        m_icon.Prepare(cost, false);
        m_icon.DisableDragging();
        m_icon.SetClickAction(null);
        m_price.Text = "1x";
        if (!m_overrideColor)
            m_price.Colour = Colour.White;
    }
}
