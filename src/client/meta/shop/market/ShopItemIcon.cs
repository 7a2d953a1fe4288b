/*
 * Draws one good of the market and starts its purchase from a click. Prepare builds the parts that
 * follow from the type of good and its table row, then hands over to SetState, which derives
 * everything that depends on Msg.state and ends in ShowPrice for what depends on the player's
 * balances. Correct and SetBought bring later changes in through the same path, so a new visual
 * rule belongs in the method whose input it depends on. Hide and SetUp frame the entrance
 * animation. Prepare has to run before the others, because Msg is null until then.
 */
using System.Globalization;
using Zorth.Client.Accounts;
using Zorth.Client.Items;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Prices;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Shops;

/// <summary>One of the market's goods, with its price.</summary>
public sealed class ShopItemIcon : Behaviour, IPointerEnter, IPointerClick
{
    /// <summary>How much longer it takes for a good to appear, for each pearl that it costs.</summary>
    private const float SecondsEachPearl = 0.00125f;

    private static readonly Colour s_ink = Colour.Parse("#3A1D05"), s_short = Colour.Parse("#C9331C"), s_onTeal = Colour.White;

    [Bound] private ControlGroup m_group = null!;
    [Bound] private ControlGroup m_good = null!;
    [Bound] private SceneObject m_place = null!;
    [Bound] private SceneObject m_lock = null!;
    [Bound] private TextLocalizer m_fromLevel = null!;
    [Bound] private Animator m_hop = null!;
    [Bound] private Graphic m_rays = null!;
    [Bound] private Label m_stackSize = null!;
    [Bound] private Label m_held = null!;
    [Bound] private SceneObject m_tag = null!;
    [Bound] private SceneObject m_freeTag = null!;
    [Bound] private SceneObject m_boughtTag = null!;
    [Bound] private Graphic m_rarity = null!;
    [Bound] private TextLocalizer m_name = null!;
    [Bound] private PriceLabel m_price = null!;
    private BaseItemIcon? m_itemIcon;

    /// <summary>The amount of resources in a pack, as text.</summary>
    private string? m_count;

    /// <summary>The ship whose pieces the pack contains, if any.</summary>
    private ShipRow? m_ship;

    public ShopItem Msg { get; private set; } = null!;

    /// <summary>The id of the set of goods that it belongs to.</summary>
    public uint ShopIndex { get; private set; }

    /// <summary>Its index in the server's list, which has another order.</summary>
    public uint ItemIndex { get; private set; }

    /// <summary>
    /// Reads the cost back from the label, so it is the default price until Prepare has filled
    /// m_price.
    /// </summary>
    public Price Price => m_price.Cost ?? default;

    /// <summary>
    /// Only the first entry of the list counts. An empty list gives the default price, whose value
    /// of 0 is shown as free.
    /// </summary>
    public static Price PriceOf(ShopItem item) => item.price is [var first, ..] ? new Price(first.type, first.amount) : default;

    /// <summary>How many seconds a good of this price takes to appear.</summary>
    public static float PriceToDuration(Price price) => HardCurrency.ConvertToHCFloat(price) * SecondsEachPearl;

    public void Prepare(ShopItem msg, uint shopIndex, uint itemIndex)
    {
        (Msg, ShopIndex, ItemIndex) = (msg, shopIndex, itemIndex);
        // Correct can run Prepare again on the same object; without this the former picture would
        // stay below the new one.
        m_place.DestroyChildren();
        var row = BaseItemRow.GetRow<BaseItemRow>(msg.type);
        m_itemIcon = BaseItemIcon.Create(msg.type);
        // Without an icon the place stays empty and clicks on the price do nothing. Otherwise the
        // click action set here is also the one that OnPointerClick triggers.
        if (m_itemIcon is { } icon)
        {
            icon.DisableDragging();
            icon.FillInto(m_place);
            icon.ShowPictureOnly();
            if (row is ItemBoxRow { IsResourceStack: true })
                icon.SetClickAction(() => ResourceInfoDialog.Create((BoxIcon)icon, new Deal(Price, () => ShopController.BuyAndOpenItem(this))).Show());
            else
                icon.OpenInfoFromClick(ItemInfoDialog.Mode.Buy, new ItemInfoParams { Deal = new Deal(PriceOf(msg), () => ShopController.BuyItem(this)) });
        }
        m_price.Prepare(PriceOf(msg), overrideColor: true, showZeroAsFree: true);
        // A perk item's own ItemName goes before the row's general name.
        m_name.TextID = row is PerkItemRow { ItemName: { } name } ? name : row?.Name;
        m_rarity.Colour = ZorthColors.Rarity(row?.Rarity ?? 1);
        // A missing row gives null here, which isn't >= 4, so the rays stay off.
        m_rays.Object.Active = row?.Rarity >= 4;
        // Takes the colour of the rarity but keeps the transparency that the graphic already has.
        m_rays.Colour = ZorthColors.Rarity(row?.Rarity ?? 1) with { A = m_rays.Colour.A };
        // Only the first description of a resource stack is used. For other goods the count is
        // null, which hides the label and keeps LetContentFly from spawning anything.
        m_count = row is ItemBoxRow { IsResourceStack: true } stack && BoxUIDescriptionRow.GetDescriptions(stack.ContentDescription) is [var content, ..] ? content.Count : null;
        m_stackSize.Object.Active = m_count != null;
        var pieces = row is ItemBoxRow { IsResourceStack: true } pack ? BoxIcon.ResourceIn(pack)?.ShipID : null;
        // SingleOrDefault throws if two ships share an IDText; an unknown one just gives null.
        m_ship = string.IsNullOrEmpty(pieces) ? null : StaticData.Ships.SingleOrDefault(ship => ship.IDText == pieces);
        m_fromLevel.SetArguments(row == null ? 1 : MarketLevels.Of(row, PriceOf(msg)));
        m_stackSize.Text = "×" + m_count;
        // Has to come last, since it reads m_ship and the cost in m_price.
        SetState();
    }

    /// <summary>Applies a later message of the server about this index. It may be another good by now.</summary>
    public void Correct(ShopItem msg)
    {
        // Another type needs another icon, name and rarity, so all is built anew. For the same
        // type the icon is kept and the state drawn again.
        if (msg.type != Msg.type)
        {
            Prepare(msg, ShopIndex, ItemIndex);
            return;
        }
        Msg = msg;
        SetState();
    }

    public void SetState()
    {
        var (isBought, isFree) = (Msg.state == ShopItem.State.BOUGHT, Price.Value == 0);
        // Undoes Hide, so each call of SetState also makes the good visible.
        m_group.Opacity = 1;
        m_good.Opacity = isBought ? 0 : Msg.state == ShopItem.State.LOCKED ? 0.5f : 1;
        // Bought and locked goods ignore the pointer, so their icon can't open a purchase.
        m_good.TakesPointers = Msg.state == ShopItem.State.NOT_BOUGHT;
        m_lock.Active = m_fromLevel.Object.Active = Msg.state == ShopItem.State.LOCKED;
        m_tag.Active = !isBought;
        m_freeTag.Active = isFree;
        m_boughtTag.Active = isBought;
        // Switches the label's parent, so that whatever surrounds the number disappears with it.
        m_held.Object.Parent!.Active = m_ship != null && !isBought;
        ShowPrice();
    }

    public void SetBought()
    {
        // Changes the message itself, so the state lasts until Correct or Prepare brings another
        // message.
        Msg.state = ShopItem.State.BOUGHT;
        SetState();
    }

    /// <summary>Shows the content of a pack flying to its balance.</summary>
    public void LetContentFly()
    {
        // The count has to be plain digits: "250" spawns 250, while null or other text spawns
        // nothing.
        if (m_itemIcon is BoxIcon { BoxData: var pack } && BoxIcon.ResourceIn(pack) is { } found && uint.TryParse(m_count, CultureInfo.InvariantCulture, out var amount))
            EffectController.Instance?.Spawn(found.ResourceID, CanvasCameras.ToScreen(m_place.Transform.Position, null), amount);
    }

    protected override void OnEnable() => this.Listen(ZorthResources.OnChanged, _ => ShowPrice());

    private void ShowPrice()
    {
        // The listener from OnEnable can call this before Prepare has set a cost.
        if (m_price.Cost is not { } price)
            return;
        var ink = price.Value == 0 ? s_onTeal : s_ink;
        m_name.Text.Colour = ink;
        if (m_ship != null)
            m_held.Text = $"{ZorthResources.Get(m_ship.BuyCurrency)} / {m_ship.BuyPrice}";
        // Only a price above the balance turns red: 500 with 500 held keeps the normal ink, 501
        // doesn't.
        m_price.Object.Find("Amount")?.Get<Label>()?.Colour = price.Value > ZorthResources.Get(price.Type) ? s_short : ink;
    }

    /// <summary>Hides the good until <see cref="SetUp"/>.</summary>
    public void Hide()
    {
        // The opacity is also the mark by which the two pointer handlers know that the good is
        // hidden.
        m_group.Opacity = 0;
        m_good.TakesPointers = false;
    }

    /// <summary>Lets the good appear with an animation.</summary>
    public void SetUp()
    {
        // Comes before the trigger, because after Hide the animation would otherwise play at
        // opacity 0.
        SetState();
        m_hop.SetTrigger("Animate");
    }

    /// <summary>Handles clicks on the price. The picture handles its own.</summary>
    public void OnPointerClick(PointerEvent e)
    {
        if (Msg.state == ShopItem.State.NOT_BOUGHT && m_group.Opacity > 0)
            m_itemIcon?.Click();
    }

    public void OnPointerEnter(PointerEvent e)
    {
        if (Msg.state == ShopItem.State.NOT_BOUGHT && m_group.Opacity > 0)
            m_hop.SetTrigger("Animate");
    }
}
