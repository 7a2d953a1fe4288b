/*
 * Keeps a price with its display options and draws it as text and icon. The Prepare overloads all
 * lead to the one that takes a Price, which stores everything and calls Refresh; enabling redraws
 * the label too and listens to ZorthResources.OnChanged. A label prepared from another one is
 * linked to it by m_source and m_echo, so that a new price on the first is passed on to the
 * second.
 */
using Zorth.Client.Accounts;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Ui;

/// <summary>An amount of a resource with its icon.</summary>
public sealed class PriceLabel : Behaviour, IPrice
{
    [Bound] private ResourceIcon? m_resourceIcon;
    [Bound] private Label m_price = null!;
    [Bound] private Image m_icon = null!;
    private bool m_gain, m_overrideColor, m_showZeroAsFree, m_largeIcon, m_showIconWhenZero;

    /// <summary>The label whose price this one shows, and the one that shows this one's.</summary>
    private PriceLabel? m_source, m_echo;
    private bool m_isDouble;

    public Price? Cost { get; set; }

    public bool IsToPay => !m_gain && Cost is { Value: > 0 };

    public bool IsValuable => IsToPay && Cost is { Type: ResourceType.Type.HC };

    /// <summary>Set if a reward was lost because the resource's store was full: an amount of 0 then reads so.</summary>
    public bool HadNoRoom { get; set; }

    public int FontSize
    {
        get => (int)m_price.Size;
        set => m_price.Size = value;
    }

    public void Prepare(Price price, bool gain = false, bool overrideColor = false, bool showZeroAsFree = false, bool largeIcon = false, bool showIconWhenZero = false)
    {
        (m_gain, m_overrideColor, m_showZeroAsFree, m_largeIcon, m_showIconWhenZero) = (gain, overrideColor, showZeroAsFree, largeIcon, showIconWhenZero);
        Cost = price;
        if (m_resourceIcon == null)
        {
            Log.Warning("Resource icon missing for price label " + Object.Name);
            m_resourceIcon = m_icon.Object.AddComponent<ResourceIcon>();
        }
        Refresh(price.Type);
        m_source = null;
        // The echo must still name this label as its source, as it may have been given a price of
        // its own since. It gets its own m_isDouble again: if the price falls from 50 to 40, a
        // doubled echo goes from 100 to 80.
        if (m_echo is { } echo && echo.m_source == this && echo.IsAlive())
            echo.Prepare(this, echo.m_isDouble);
    }

    public void Prepare(int price, ResourceType.Type type, bool gain = false, bool overrideColor = false, bool showZeroAsFree = false, bool largeIcon = false, bool showIconWhenZero = false) =>
        Prepare(new Price(type, price), gain, overrideColor, showZeroAsFree, largeIcon, showIconWhenZero);

    public void Prepare(uint price, ResourceType.Type type, bool gain = false, bool overrideColor = false, bool showZeroAsFree = false, bool largeIcon = false, bool showIconWhenZero = false) =>
        Prepare(new Price(type, price), gain, overrideColor, showZeroAsFree, largeIcon, showIconWhenZero);

    /// <summary>Shows what another label shows, or twice as much, and follows its changes: some prices fall while a question about them is open.</summary>
    public void Prepare(PriceLabel other, bool hasDoubleValue = false)
    {
        // Without a price to copy, this label keeps what it shows and no link is made.
        if (other.Cost is not { } cost)
            return;
        // Comes before the links are set, because it clears m_source. A label has room for one
        // echo, so the latest to copy it replaces an earlier one.
        Prepare(hasDoubleValue ? cost with { Value = cost.Value * 2 } : cost, other.m_gain, other.m_overrideColor, other.m_showZeroAsFree, other.m_largeIcon, other.m_showIconWhenZero);
        (m_source, m_isDouble, other.m_echo) = (other, hasDoubleValue, this);
    }

    /// <summary>Updates the label if its price is in this resource.</summary>
    public void Refresh(ResourceType.Type type)
    {
        if (Cost is not { } cost || cost.Type != type)
            return;
        m_icon.Object.Active = m_showIconWhenZero || cost.Value != 0;
        // HadNoRoom wins over the free text. Prepare leaves it as it is and setting it redraws
        // nothing, so set it before Prepare.
        if (cost.Value == 0 && (HadNoRoom || m_showZeroAsFree))
            m_price.SetText(() => Localization.Instance.Get(HadNoRoom ? "MI_STORE_FULL" : "MI_FREE"));
        else
            m_price.Text = FormatCurrency(cost.Value, m_gain);
        if (!m_overrideColor)
            m_price.Colour = Colour.White;
        m_resourceIcon?.Prepare(type, m_largeIcon);
    }

    protected override void OnEnable()
    {
        this.Listen(ZorthResources.OnChanged, Refresh);
        Refresh();
    }

    private void Refresh()
    {
        if (Cost is { } cost)
            Refresh(cost.Type);
    }

    public static string FormatCurrency(int price, bool showPlusSign) => (showPlusSign ? "+" : "") + StringUtils.ToStringWithThousandSeparators(price);

    /// <summary>
    /// Redraws nothing: with Cost null, Refresh returns at once, and the old text stays until the
    /// next Prepare.
    /// </summary>
    public void ResetToDefault()
    {
        m_resourceIcon = null;
        Cost = null;
        m_gain = m_overrideColor = m_showZeroAsFree = m_largeIcon = m_showIconWhenZero = HadNoRoom = false;
    }
}
