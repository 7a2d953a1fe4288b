/*
 * Builds the view of one item from m_item. Prepare runs when the dialog is enabled, when that item
 * changes and when the perk panel closes; it calls PreparePerks and then PrepareUpgrade, which
 * sets m_nextLevelItem and ends in PrepareStats. A changed resource runs PrepareUpgrade alone.
 * While the perk panel is open, the stats compare the item with PerkOverride instead of the next
 * level. The click handlers pass the work on to the inventory or to another dialog.
 */
using System.Globalization;
using Zorth.Client.Accounts;
using Zorth.Client.Platform;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Rules.Items;
using Zorth.Rules.Prices;
using Zorth.Rules.Tables;

namespace Zorth.Client.Items;

/// <summary>Shows everything about an item. The player's own items can be upgraded, fitted with perks and scrapped here.</summary>
public sealed class ItemInfoDialog : Dialog, IPointerClick
{
    /// <summary>
    /// Sell is the mode in which the player manages an owned item: upgrades, perk fitting,
    /// scrapping, transmuting and marking as seen all depend on it.
    /// </summary>
    public enum Mode
    {
        Buy,
        Sell,
        View,
        Salvage,
        Calendar,
        Gacha,
        GachaView,
        EventKeyProgressBuy,
        Transmute,
    }

    public static readonly ZorthEvent OnOpen = new();
    public static readonly ZorthEvent OnClose = new();

    [Bound] private TextLocalizer m_name = null!;
    [Bound] private TextLocalizer m_rarity = null!;
    [Bound] private TextLocalizer m_kind = null!;
    [Bound] private Image m_kindIcon = null!;
    [Bound] private TextLocalizer m_cost = null!;
    [Bound] private Image m_head = null!;
    [Bound] private TextLocalizer m_description = null!;
    [Bound] private SceneObject m_levelGroup = null!;
    [Bound] private TextLocalizer m_level = null!;
    [Bound] private Pips m_levels = null!;
    [Bound] private Turntable m_turntable = null!;
    [Bound] private ItemStages m_stages = null!;
    [Bound] private ItemFigures m_figures = null!;
    [Bound] private SceneObject m_perkGroup = null!;
    [Bound] private SceneObject m_perks = null!;
    [Bound] private PerkSlot m_perkSlot = null!;
    [Bound] private PerkFitPanel m_perkPanel = null!;
    [Bound] private List<SceneObject> m_disabledWhileFitting = [];
    [Bound] private SceneObject m_requirementGroup = null!;
    [Bound] private TextLocalizer m_requirementTitle = null!;
    [Bound] private SceneObject m_requirements = null!;
    [Bound] private EvolutionRequirement m_requirement = null!;
    [Bound] private SceneObject m_levelUpButton = null!;
    [Bound] private PriceLabel m_levelUpPrice = null!;
    [Bound] private SceneObject m_levelUpNotification = null!;
    [Bound] private SceneObject m_evolveButton = null!;
    [Bound] private PriceLabel m_evolvePrice = null!;
    [Bound] private SceneObject m_evolveNotification = null!;
    [Bound] private SceneObject m_scrapButton = null!;
    [Bound] private SceneObject m_transmuteButton = null!;
    [Bound] private OfferGroup m_offer = null!;
    private ItemInfoParams m_params = new();
    private Mode m_mode;
    private InventoryItem m_item = null!;
    /// <summary>
    /// A copy of the item as it would be after the next level or stage; null if no upgrade is
    /// offered. PrepareUpgrade sets it and PrepareStats compares with it.
    /// </summary>
    private InventoryItem? m_nextLevelItem;

    public BaseItemIcon SourceItem { get; set; } = null!;

    public InventoryItem Item => m_item;

    /// <summary>A perk that the player considers, and the slot that it would go into: the stats show its effect. Null for none.</summary>
    public (int Slot, uint Perk)? PerkOverride { get; set; }

    public static ItemInfoDialog Create(ItemIcon icon, Mode mode, ItemInfoParams? parameters = null)
    {
        var dialog = GetInstance<ItemInfoDialog>(DialogAssets.Require(nameof(ItemInfoDialog)));
        (dialog.SourceItem, dialog.m_mode, dialog.m_params) = (icon, mode, parameters ?? new());
        // An icon without an inventory item gets a new item of its type, so that the other methods
        // can read m_item without a null check. SourceItem.Item still tells the two cases apart.
        dialog.m_item = icon.Item as InventoryItem ?? new InventoryItem(icon.TypeID, 0);
        // Without this, a value left from an earlier showing of the same item could be animated as
        // a change.
        dialog.m_figures.ForgetShownValue();
        dialog.ShowPerkFittingPanel(false);
        return dialog;
    }

    /// <summary>Opens the dialog for an icon's item, unless one is open for it already.</summary>
    public static void Open(ItemIcon icon, Mode mode, ItemInfoParams? parameters = null)
    {
        // Compares the items and not the icons, so a second icon of the same item doesn't open a
        // second dialog.
        if (DialogManager.Instance?.FindDialog(dialog => dialog is ItemInfoDialog open && open.SourceItem.Item == icon.Item) == null)
            Create(icon, mode, parameters).Show();
    }

    public static string GetRarityName(int rarity) => Rarities.NameOf(rarity);

    public static Colour GetRarityColor(int rarity) => rarity switch
    {
        2 => ZorthColors.rarityUncommon,
        3 => ZorthColors.rarityRare,
        4 => ZorthColors.rarityEpic,
        5 => ZorthColors.rarityLegendary,
        _ => ZorthColors.rarityCommon,
    };

    public static string GetRarityColorString(int rarity) => rarity switch
    {
        1 => "#ffffff",
        2 => "#00fc00",
        3 => "#3eebff",
        4 => "#ff50f5",
        5 => "#ffcc00",
        _ => "ffffff",
    };

    protected override void OnEnable()
    {
        this.Listen(InventoryController.OnItemUpdate, ItemUpdated);
        this.Listen(ZorthResources.OnChanged, ResourceChanged);
        Prepare();
        if (m_mode == Mode.Sell)
            InventoryController.MarkSeen(m_item);
        Analytics.Log("item_info_open", new Dictionary<string, string> { ["mode"] = m_mode.ToString(), ["id"] = SourceItem.TypeID.ToString(CultureInfo.InvariantCulture) }, true);
        OnOpen.Invoke();
    }

    public override void Popped()
    {
        base.Popped();
        OnClose.Invoke();
    }

    private void ItemUpdated(InventoryItemBase item)
    {
        if (item == m_item)
            Prepare();
    }

    /// <summary>
    /// A changed amount affects what can be paid, not the name, the level or the perks, so the perk
    /// slots needn't be built again.
    /// </summary>
    private void ResourceChanged(Data.ResourceType.Type type) => PrepareUpgrade();

    private void Prepare()
    {
        var row = m_item.ItemData;
        m_name.SetTextAndArguments(row.Name);
        m_rarity.SetTextAndArguments(GetRarityName(row.Rarity));
        m_head.Colour = ZorthColors.Rarity(row.Rarity);
        m_kind.SetTextAndArguments("KIND_" + row.SlotCategory);
        m_kindIcon.Sprite = Content.Load<Sprite>(SlotKind.SignOf(row.SlotCategory));
        m_cost.SetTextAndArguments(row.SlotCost == 1 ? "MI_ONE_POINT" : "MI_POINTS", row.SlotCost);
        m_description.SetTextAndArguments(row.Description);
        // In a transmutation the level comes from the item that is given up, while the name, the
        // picture and the stats come from m_item. The level is hidden if there is neither such an
        // item nor one behind the icon.
        var levelled = m_params.TransmuteFrom ?? m_item;
        m_levelGroup.Active = SourceItem.Item != null || m_params.TransmuteFrom != null;
        m_level.SetArguments(levelled.VisualLevel);
        // The line below sets the gained pips back to 0. PrepareUpgrade, called at the end, sets
        // them to 1 again if a level can be bought, so it has to come later.
        m_level.Text.Colour = Colour.Parse(levelled.IsMaxLevel ? "sun" : "cream");
        (m_levels.Count, m_levels.Filled, m_levels.Gained) = (levelled.MaxLevel, levelled.Level, 0);
        m_turntable.Show(ItemIcon.LoadIcon(row)?.Model);
        m_offer.Prepare(m_mode, m_params);
        // An obsolete item can be transmuted and any other one scrapped, so these two buttons are
        // never shown together.
        m_transmuteButton.Active = m_mode == Mode.Sell && m_item.IsObsolete;
        m_scrapButton.Active = m_mode == Mode.Sell && !m_item.IsObsolete && m_item.Scrap != null;
        m_stages.Prepare(row);
        PreparePerks(row);
        PrepareUpgrade();
    }

    private void PreparePerks(ItemRow row)
    {
        // The old slots have to be gone at once, because the code below uses the number of
        // children as the next slot's index and as the count of slots.
        m_perks.DestroyImmediateChildren();
        PerkSlot Add()
        {
            var slot = m_perkSlot.Object.Copy(m_perks).Require<PerkSlot>();
            slot.Object.Active = true;
            slot.Prepare(m_item, m_perks.Children.Count - 1);
            slot.SetClickable(null);
            return slot;
        }
        // First come the slots that the item has now. They can be clicked in Sell mode; in other
        // modes an empty one is shown as unusable.
        for (var i = 0; i < row.PerkSlots; i++)
        {
            var slot = Add();
            if (m_mode == Mode.Sell)
                slot.SetClickable(() => FitPerks(slot));
            else if (slot.Icon == null)
                slot.ShowUnusable();
        }
        // Then come the slots that later stages add, each locked with the first stage that has it.
        // If the item has one slot and the stages have 1, 2 and 3, the second slot names the
        // second stage and the third slot the third.
        foreach (var stage in row.ItemEvoPath.Select(BaseItemRow.GetRow<ItemRow>).OfType<ItemRow>())
        {
            while (m_perks.Children.Count < stage.PerkSlots)
                Add().SetLocked(stage);
        }
        m_perkGroup.Active = m_perks.Children.Count > 0;
        // The slot for which the perk panel was open has been created again.
        if (m_perkPanel.Object.Active && m_perkPanel.Slot is { } open && open.Index < row.PerkSlots)
            FitPerks(m_perks.Children[open.Index].Require<PerkSlot>());
    }

    /// <summary>Shows what the next level or stage costs.</summary>
    private void PrepareUpgrade()
    {
        // Everything is reset first, since this method also runs again on its own and the item may
        // have no upgrade any more.
        m_nextLevelItem = null;
        m_levelUpButton.Active = m_evolveButton.Active = m_requirementGroup.Active = false;
        m_requirements.DestroyImmediateChildren();
        var row = m_item.ItemData;
        if (m_mode == Mode.Sell && row.ObsoleteItem != true && !string.IsNullOrEmpty(row.LevelCostID))
        {
            // A stage is offered only when there are no prices for a further level.
            if (m_item.LevelUpPrices is { } prices)
                PrepareLevelUp(prices);
            else if (m_item.Evolution is { } evolution)
                PrepareEvolution(evolution);
        }
        // Runs even without an upgrade, as the current stats must be shown in any case.
        PrepareStats();
    }

    private EvolutionRequirement AddRequirement()
    {
        m_requirementGroup.Active = true;
        var requirement = m_requirement.Object.Copy(m_requirements).Require<EvolutionRequirement>();
        requirement.Object.Active = true;
        return requirement;
    }

    /// <summary>Shows the first price on the button, and all others in the list of requirements.</summary>
    private void ShowPrices(PriceLabel label, List<Price> prices)
    {
        label.Object.Active = prices.Count > 0;
        if (prices.Count > 0)
            label.Prepare(prices[0], overrideColor: true);
        foreach (var price in prices.Skip(1))
            AddRequirement().PrepareResource(price);
    }

    private void PrepareLevelUp(List<Price> prices)
    {
        m_levelUpButton.Active = true;
        m_requirementTitle.TextID = "MT_NEXT_LEVEL";
        ShowPrices(m_levelUpPrice, prices);
        // The mark on the button shows that the whole list can be paid, not just the price on the
        // button.
        m_levelUpNotification.Active = Upgrades.CanPay(prices);
        m_levels.Gained = 1;
        // The copy gets the experience at which the next level begins: for an item of level 4,
        // that of level 5.
        m_nextLevelItem = m_item.CopyWith(m_item.TypeID, m_item.XPForLevel(m_item.Level + 1));
    }

    private void PrepareEvolution(EvolutionRow evolution)
    {
        m_evolveButton.Active = true;
        m_requirementTitle.TextID = "RESOURCE_TYPE_EVOLVE_MATERIAL";
        // Each material comes with the player's item that would be used up, or with null if there
        // is none. A null leads to the line for a lacking item and keeps the notification off.
        var materials = InventoryController.Instance?.FindMaterials(m_item, evolution) ?? [];
        foreach (var (id, found) in materials)
        {
            if (found != null)
                AddRequirement().PrepareItem(found);
            else
                AddRequirement().PrepareItem(id);
        }
        ShowPrices(m_evolvePrice, evolution.Prices);
        m_evolveNotification.Active = materials.TrueForAll(material => material.Found != null) && Upgrades.CanPay(evolution.Prices);
        // If the target has no row, m_nextLevelItem stays null and the stats are shown without a
        // comparison.
        if (BaseItemRow.GetRow<ItemRow>(evolution.TargetID) is { } target)
            m_nextLevelItem = m_item.CopyWith(target.ID, m_item.XPForLevel((int)evolution.TargetLevel));
    }

    /// <summary>Shows the stats beside those after the next level or stage, or with the perk that the player considers.</summary>
    public void PrepareStats()
    {
        var next = m_nextLevelItem;
        if (m_perkPanel.Object.Active)
        {
            // The next level is left out here, so that the difference shown comes from the perk
            // alone.
            next = null;
            // Replaces the perk in a filled slot or appends one. With perks 7 and 9, perk 5 in
            // slot 1 gives 7 and 5, and in slot 2 it gives 7, 9 and 5. Code that sets PerkOverride
            // has to call this method for the stats to follow.
            if (PerkOverride is { } look)
                next = m_item.CopyWith(m_item.TypeID, perks: look.Slot < m_item.Perks.Count ? m_item.Perks.Select((id, i) => i == look.Slot ? look.Perk : id) : m_item.Perks.Append(look.Perk));
        }
        m_figures.Prepare(m_item, next);
    }

    /// <summary>Opens the panel in which a perk can be chosen for a slot.</summary>
    public void FitPerks(PerkSlot slot)
    {
        ShowPerkFittingPanel(true);
        // Also clears the highlight of the slot chosen before.
        foreach (var other in m_perks.GetAllInChildren<PerkSlot>())
            other.ShowHighlight(other == slot);
        m_perkPanel.Prepare(this, slot);
    }

    public void ShowPerkFittingPanel(bool show)
    {
        var was = m_perkPanel.Object.Active;
        m_perkPanel.Object.Active = show;
        foreach (var group in m_disabledWhileFitting)
            group.Active = !show;
        // Returning here when the panel opens also prevents a loop, because Prepare can itself
        // reach this method through PreparePerks and FitPerks.
        if (show)
            return;
        // Has to be cleared before Prepare, so that no perk that was merely considered is left
        // over. Prepare is skipped if the panel was closed already or the dialog isn't on, as when
        // Create calls this.
        PerkOverride = null;
        if (was && IsOn)
            Prepare();
    }

    /// <summary>Closes the perk panel at a click beside it.</summary>
    public void OnPointerClick(PointerEvent e)
    {
        if (m_perkPanel.Object.Active)
            ShowPerkFittingPanel(false);
    }

    public void LevelUpClicked()
    {
        // Read before the level-up, because the callback reads the value from the same m_item
        // again, by then with its new level.
        var (level, value) = (m_item.VisualLevel, ItemFigures.ValueOf(m_item));
        InventoryController.Instance?.LevelUp(m_item, () => ItemLevelUpDialog.Create(m_item, level, value, ItemFigures.ValueOf(m_item)).Show());
    }

    public void EvolveClicked()
    {
        if (m_item.Evolution is not { } evolution || InventoryController.Instance is not { } inventory)
            return;
        // Looked up again at the click, since the inventory may have changed since the list was
        // built.
        var materials = inventory.FindMaterials(m_item, evolution);
        var missingItems = materials.Where(material => material.Found == null).Select(material => material.ID).ToList();
        // Missing resources that can be bought for pearls are offered during payment.
        var missingResources = evolution.Prices.Where(price => ZorthResources.Get(price.Type) < price.Value && !HardCurrency.Buys(price.Type))
            .Select(price => price with { Value = price.Value - ZorthResources.Get(price.Type) }).ToList();
        // Resources are listed with the amount that is lacking: a price of 100 with 30 owned
        // appears as 70. Nothing is used up on this path.
        if (missingItems.Count + missingResources.Count > 0)
        {
            MissingEvolutionRequirementsDialog.Create(missingItems, missingResources).Show();
            return;
        }
        // Keeps the item as it was for the dialog that follows, which shows it beside m_item after
        // the evolution. The materials can't be null there, because a missing one has led to the
        // return above.
        var old = m_item.CopyWith(m_item.TypeID);
        inventory.Evolve(m_item, () => ItemEvolvedDialog.Create(old, m_item, [.. materials.Select(material => material.Found!)], evolution.Prices).Show());
    }

    public void TransmuteClicked() => TransmuteDialog.Create(m_item).Show();

    public void ScrapClicked() => ScrapItemDialog.Create(m_item).Show();
}
