/*
 * Create stores the perk's icon, the mode and the offer parameters; the dialog then fills itself
 * in Prepare whenever it is enabled, and again when the inventory reports a change to the shown
 * perk. Prepare reads everything from SourceItem, so it can be repeated at any time. The mode
 * decides whether the salvage, sell or offer part is visible, and the click handlers pass the
 * actual work to InventoryController.
 */
using System.Globalization;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Rules.Items;
using Zorth.Rules.Tables;

namespace Zorth.Client.Items;

/// <summary>Shows the bonuses of a perk and the items that it fits.</summary>
public sealed class PerkInfoDialog : Dialog
{
    /// <summary>
    /// Up to eight fitting items are shown one by one; from the ninth on, the skill group's icon
    /// stands for them all.
    /// </summary>
    private const int MaxItemsShown = 8;

    [Bound] private TextLocalizer m_name = null!;
    [Bound] private TextLocalizer m_rarity = null!;
    [Bound] private Image m_head = null!;
    [Bound] private PerkIcon m_icon = null!;
    [Bound] private List<Label> m_values = [];
    [Bound] private List<TextLocalizer> m_valueTexts = [];
    [Bound] private TextLocalizer m_skillGroup = null!;
    [Bound] private Image m_skillGroupIcon = null!;
    [Bound] private SceneObject m_items = null!;
    [Bound] private Label m_gearScore = null!;
    [Bound] private SceneObject m_uniqueNotice = null!;
    [Bound] private SceneObject m_salvageGroup = null!;
    [Bound] private PriceLabel m_salvagePrice = null!;
    [Bound] private SceneObject m_sellGroup = null!;
    [Bound] private PriceLabel m_sellPrice = null!;
    [Bound] private OfferGroup m_offer = null!;
    private ItemInfoDialog.Mode m_mode;
    private ItemInfoParams m_params = new();

    public PerkIcon? SourceItem { get; set; }

    /// <summary>The item from which the perk can be removed; null if it isn't fitted.</summary>
    public InventoryItem? AttachedTo { get; private set; }

    /// <summary>
    /// Has a meaning only while AttachedTo is set; otherwise it is just 0.
    /// </summary>
    public int SlotIndex { get; private set; }

    public static PerkInfoDialog Create(PerkIcon icon, ItemInfoDialog.Mode mode, ItemInfoParams? parameters = null)
    {
        var dialog = GetInstance<PerkInfoDialog>(DialogAssets.Require(nameof(PerkInfoDialog)));
        (dialog.SourceItem, dialog.m_mode, dialog.m_params) = (icon, mode, parameters ?? new());
        return dialog;
    }

    /// <summary>
    /// The one place that sets AttachedTo and SlotIndex, which SalvageClicked needs; salvage mode
    /// without them shows a button that does nothing.
    /// </summary>
    public static PerkInfoDialog Create(PerkIcon icon, InventoryItem attachedTo, int slot)
    {
        var dialog = Create(icon, ItemInfoDialog.Mode.Salvage);
        (dialog.AttachedTo, dialog.SlotIndex) = (attachedTo, slot);
        return dialog;
    }

    /// <summary>Formats the value of a perk's bonus, with its sign.</summary>
    public static string ValueOf(CrewPerksRow bonus) => bonus.GetDisplayValue().ToString(Localization.Instance.Get(bonus.GetDisplayFormat() ?? ""), StringUtils.Culture);

    protected override void OnEnable()
    {
        this.Listen(InventoryController.OnItemUpdate, ItemUpdated);
        Prepare();
    }

    private void ItemUpdated(InventoryItemBase item)
    {
        if (item == SourceItem?.Item)
            Prepare();
    }

    private void Prepare()
    {
        // Without a source there is nothing to show, so the dialog is left as it is.
        if (SourceItem is not { } source)
            return;
        // Two rows describe the perk: the first holds rarity, salvage price and exclusion groups,
        // the second the name, bonuses and power level.
        var (row, perk) = (source.PerkData, ItemPerksRow.Get(source.TypeID));
        m_name.SetTextAndArguments(perk.ItemName);
        m_rarity.SetTextAndArguments(ItemInfoDialog.GetRarityName(row.Rarity));
        m_rarity.Text.Colour = ZorthColors.ForText(ZorthColors.Rarity(row.Rarity));
        m_head.Colour = ZorthColors.Rarity(row.Rarity) with { A = 0.55f };
        m_icon.Prepare(row);
        m_icon.DisableDragging();
        m_icon.SetClickAction(null);
        m_uniqueNotice.Active = row.ExclusionGroups.Count > 0;
        for (var i = 0; i < m_values.Count; i++)
        {
            var isUsed = i < perk.Perks.Count;
            m_values[i].Object.Active = m_valueTexts[i].Object.Active = isUsed;
            if (!isUsed)
                continue;
            var bonus = CrewPerksRow.Get(perk.Perks[i]);
            m_values[i].SetText(() => ValueOf(bonus));
            m_valueTexts[i].SetTextAndArguments(bonus.Description);
            // Each shown bonus overwrites the label, so the last one's group name remains.
            m_skillGroup.SetTextAndArguments(bonus.SkillGroupName);
        }
        m_gearScore.SetText(() => GearScore(perk));
        ShowItems(row, perk);
        m_salvageGroup.Active = m_mode == ItemInfoDialog.Mode.Salvage;
        m_salvagePrice.Prepare(row.Salvage, overrideColor: true);
        m_sellGroup.Active = m_mode == ItemInfoDialog.Mode.Sell && source.Item != null;
        // The sale price comes from the inventory item, so a perk known only by its data has none,
        // and its sell group stays hidden even in sell mode.
        if (source.Item is { } owned)
            m_sellPrice.Prepare(owned.SalePrice, gain: true, overrideColor: true);
        // The group hides itself unless the mode is buying, trading or the calendar. No weekly
        // marker is passed, so no number of days is treated as one.
        m_offer.Prepare(m_mode, m_params);
    }

    public void SellClicked()
    {
        if (SourceItem?.Item is { } perk)
            InventoryController.Instance?.Sell(perk);
    }

    public void SalvageClicked()
    {
        // PopAll is handed over as a callback rather than called here, so closing is up to the
        // controller.
        if (AttachedTo is { } item)
            InventoryController.Instance?.SalvagePerk(item, SlotIndex, PopAll);
    }

    /// <summary>
    /// Joins the level, rounded down, and the factor as a signed percentage: 12.7 and 0.05 give
    /// "12+5%", a factor of -0.125 alone gives "-12.5%". A factor of 0 still prints as "+0%",
    /// because the format's first section also covers zero. The addition binds before the pattern
    /// test, so the dash appears only if both parts are missing.
    /// </summary>
    private static string GearScore(ItemPerksRow perk)
    {
        var plain = perk.PowerLevel is { } level ? ((int)MathF.Floor(level)).ToString(CultureInfo.InvariantCulture) : "";
        var share = perk.PowerLevelFactor is { } factor ? factor.ToString("+0.#%;-0.#%", StringUtils.Culture) : "";
        return plain + share is { Length: > 0 } text ? text : "-";
    }

    /// <summary>Shows the items that the perk fits, or the icon of their group if there are many.</summary>
    private void ShowItems(PerkItemRow row, ItemPerksRow perk)
    {
        // Prepare can run repeatedly on the same dialog, so the icons of the previous run must go
        // first, even if only the group icon is shown this time.
        m_items.DestroyChildren();
        var fitting = ItemSystem.GetCompatibleItems(row);
        var isMany = fitting.Count > MaxItemsShown;
        m_items.Active = !isMany;
        m_skillGroupIcon.Object.Active = isMany;
        if (isMany)
        {
            UIUtils.SetSprite(m_skillGroupIcon, perk.SkillGroupIcon);
            return;
        }
        foreach (var item in fitting)
        {
            var icon = ItemIcon.Create(item);
            // These icons are for display only, so dragging and clicking are switched off.
            icon.DisableDragging();
            icon.SetClickAction(null);
            icon.Object.SetParent(m_items);
        }
    }
}
