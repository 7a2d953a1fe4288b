/*
 * Prepare rebuilds the row of perk icons for a slot and selects the first one; from then on
 * SelectIcon carries the state. It moves the highlight, hands the item's dialog a perk override
 * for its stats and switches the three action buttons. The click handlers for fitting read the
 * selection back through GetSelectedPerk, which tests it against the item's other perks before
 * InventoryController is asked to act. Prepare has to run first, since the dialog and the slot
 * that the handlers use come from it.
 */
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Rules.Items;
using Zorth.Rules.Tables;

namespace Zorth.Client.Items;

/// <summary>The panel below a perk slot: it lists the perk in the slot and all owned ones that suit the item. The item's dialog shows the selected one's effect.</summary>
public sealed class PerkFitPanel : Behaviour, IPointerClick
{
    [Bound] private SceneObject m_iconPrefab = null!;
    [Bound] private ScrollView m_scrollRect = null!;
    [Bound] private SceneObject m_perksRoot = null!;
    [Bound] private SceneObject m_fitButton = null!;
    [Bound] private SceneObject m_salvageButton = null!;
    [Bound] private SceneObject m_salvageAndFitButton = null!;
    [Bound] private PriceLabel m_salvagePriceLabel = null!;
    [Bound] private PriceLabel m_salvageAndFitPriceLabel = null!;
    [Bound] private RectTransform m_arrow = null!;
    [Bound] private TextLocalizer m_title = null!;
    [Bound] private SceneObject m_content = null!;
    [Bound] private SceneObject m_noPerksAvailable = null!;
    /// <summary>
    /// Entry i here and in m_perkValueTexts belong to the same bonus, so the other list must be at
    /// least as long as this one.
    /// </summary>
    [Bound] private List<Label> m_perkValues = [];
    [Bound] private List<TextLocalizer> m_perkValueTexts = [];
    /// <summary>
    /// m_currentIcon is the perk already in the slot and stays null while the slot is empty; the
    /// buttons depend on that difference.
    /// </summary>
    private PerkIcon? m_currentIcon, m_selectedIcon;
    private ItemInfoDialog m_itemInfoDialog = null!;

    /// <summary>The slot for which the panel is open.</summary>
    public PerkSlot? Slot { get; private set; }

    public void Prepare(ItemInfoDialog dialog, PerkSlot slot)
    {
        (m_itemInfoDialog, Slot, m_currentIcon, m_selectedIcon) = (dialog, slot, null, null);
        m_perksRoot.DestroyImmediateChildren();
        // Only X changes: the arrow moves under the centre of the slot and keeps its own height.
        m_arrow.Position = m_arrow.Position with { X = slot.Transform.ToWorld(new(slot.Object.Rect.Rect.Centre, 0)).X };
        m_scrollRect.HorizontalPosition = 0;
        if (slot.Icon is { } fitted)
        {
            m_currentIcon = AddIcon(icon => icon.Prepare(fitted.PerkData));
            m_currentIcon.ShowCheckmark(true);
            m_salvagePriceLabel.Prepare(fitted.PerkData.Salvage, overrideColor: true);
            m_salvageAndFitPriceLabel.Prepare(fitted.PerkData.Salvage, overrideColor: true);
        }
        // The fitted perk is selected first. In an empty slot this is null, and the loop's first
        // icon, one of the highest rarity, takes its place; if it is still null afterwards, the
        // notice replaces the content.
        var first = m_currentIcon;
        foreach (var perk in InventoryController.Instance!.GetCompatbilePerks(dialog.Item.ItemData.Groups).OrderByDescending(perk => perk.PerkData.Rarity))
        {
            var icon = AddIcon(icon => icon.Prepare(perk));
            first ??= icon;
        }
        m_content.Active = first != null;
        m_noPerksAvailable.Active = first == null;
        if (first != null)
            SelectIcon(first);
    }

    private PerkIcon AddIcon(Action<PerkIcon> prepare)
    {
        var icon = m_iconPrefab.Copy(m_perksRoot).Require<PerkIcon>();
        prepare(icon);
        icon.DisableDragging();
        icon.SetClickAction(() => SelectIcon(icon));
        return icon;
    }

    public void SelectIcon(PerkIcon icon)
    {
        // The old highlight goes before the new one is set, so clicking the selected icon again
        // leaves it highlighted.
        m_selectedIcon?.ShowHighlight(false);
        m_selectedIcon = icon;
        icon.ShowHighlight(true);
        // An icon without an inventory item needs no override. The override must be in place
        // before PrepareStats, which redraws the dialog's stats.
        m_itemInfoDialog.PerkOverride = icon.Item == null ? null : (Slot!.Index, icon.TypeID);
        m_itemInfoDialog.PrepareStats();
        var perk = ItemPerksRow.Get(icon.TypeID);
        m_title.SetTextAndArguments(perk.ItemName);
        // Runs over the labels, not the bonuses: with three labels and two bonuses, the third pair
        // is hidden. Bonuses beyond the last label aren't shown.
        for (var i = 0; i < m_perkValues.Count; i++)
        {
            var isUsed = i < perk.Perks.Count;
            m_perkValues[i].Object.Active = m_perkValueTexts[i].Object.Active = isUsed;
            if (!isUsed)
                continue;
            var bonus = CrewPerksRow.Get(perk.Perks[i]);
            m_perkValues[i].SetText(() => PerkInfoDialog.ValueOf(bonus));
            m_perkValueTexts[i].SetTextAndArguments(bonus.Description);
        }
        // An owned perk can be fitted directly into an empty slot, but replaces the present one by
        // salvage in a filled slot. The fitted perk itself can just be salvaged.
        m_fitButton.Active = icon.Item != null && m_currentIcon == null;
        m_salvageButton.Active = icon == m_currentIcon;
        m_salvageAndFitButton.Active = icon.Item != null && m_currentIcon != null;
    }

    /// <summary>Whether no other perk on the item excludes this one.</summary>
    /// <param name="perkIndex">The slot of the perk that would be replaced and doesn't count; null for none.</param>
    public static bool CanBeFitted(InventoryItem target, InventoryPerk perk, int? perkIndex) => !perk.PerkData.IsExcludedBy(target.Perks.Where((_, i) => i != perkIndex));

    public void OnFitClicked()
    {
        // The slot is empty when this button shows, so nothing is left out and all perks on the
        // item count for the exclusion test.
        if (GetSelectedPerk(null) is not { } perk)
            return;
        InventoryController.Instance?.FitPerk(m_itemInfoDialog.Item, perk);
        Hide();
    }

    public void OnSalvageClicked() => InventoryController.Instance?.SalvagePerk(m_itemInfoDialog.Item, Slot!.Index, Hide);

    public void OnSalvageAndFitClicked()
    {
        // The perk in this slot is about to go, so it mustn't block its successor: for slot 1 of
        // three, the test looks at slots 0 and 2.
        if (GetSelectedPerk(Slot!.Index) is { } perk)
            InventoryController.Instance?.SwapPerk(m_itemInfoDialog.Item, Slot.Index, perk, Hide);
    }

    /// <summary>Returns the selected perk if it can be fitted; otherwise shows the reason and returns null.</summary>
    private InventoryPerk? GetSelectedPerk(int? replaced)
    {
        // Also covers the case that nothing is selected.
        if (m_selectedIcon?.Item is not InventoryPerk perk)
            return null;
        if (CanBeFitted(m_itemInfoDialog.Item, perk, replaced))
            return perk;
        ShipyardErrorDialog.Create().PrepareCannotFitUniquePerk(m_selectedIcon).Show();
        return null;
    }

    protected override void OnEnable() => this.TakeKeys();

    protected override void OnUpdate()
    {
        if (ScreenKeys.UseEscape(this))
            Hide();
    }

    /// <summary>
    /// Closing goes through the dialog, which owns the panel's visibility, rather than deactivating
    /// the object here.
    /// </summary>
    private void Hide() => m_itemInfoDialog.ShowPerkFittingPanel(false);

    public void OnPerkInfoClicked()
    {
        if (m_selectedIcon != null)
            PerkInfoDialog.Create(m_selectedIcon, ItemInfoDialog.Mode.View).Show();
    }

    /// <summary>Catches clicks between the perks, which would close the panel otherwise.</summary>
    public void OnPointerClick(PointerEvent e) { }
}
