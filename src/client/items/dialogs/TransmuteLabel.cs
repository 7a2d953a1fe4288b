using Zorth.Engine;
using Zorth.Rules.Items;

namespace Zorth.Client.Items;

/// <summary>What a trade costs: another item.</summary>
public sealed class TransmuteLabel : Behaviour
{
    [Bound] private ItemIcon m_icon = null!;
    [Bound] private Label m_price = null!;
    private bool m_overrideColor;

    public InventoryItem? Cost { get; private set; }

    /// <param name="overrideColor">The text keeps the colour that it has.</param>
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
