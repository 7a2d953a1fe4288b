/*
 * Shows one kind of piece with its stack, its possible results and, in Sell mode, the actions for
 * an owned stack. Create stores the source icon, mode and parameters, and OnEnable subscribes to
 * inventory and resource events before it calls Prepare. Prepare rebuilds the whole view from
 * SourceItem, so an event just runs it again, and every container has to be emptied before it is
 * refilled. The click handlers act only on an owned thing and pass the work to the inventory or to
 * a further dialog.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Rules.Items;
using Zorth.Rules.Prices;
using Zorth.Rules.Tables;

namespace Zorth.Client.Items;

/// <summary>Shows a stack of pieces, what they can be combined into, and what that costs.</summary>
public sealed class PieceInfoDialog : Dialog
{
    /// <summary>
    /// Result count from which the grid gets four columns instead of three: 6 results make two rows
    /// of 3, while 7 switch to 4 columns.
    /// </summary>
    private const int FewResults = 7;

    [Bound] private TextLocalizer m_name = null!;
    [Bound] private TextLocalizer m_rarity = null!;
    [Bound] private Image m_head = null!;
    [Bound] private TextLocalizer m_piecesNeeded = null!;
    [Bound] private SceneObject m_sourceRoot = null!;
    [Bound] private Pips m_stack = null!;
    [Bound] private SceneObject m_targetRoot = null!;
    [Bound] private SceneObject m_results = null!;
    [Bound] private SceneObject m_resultGrid = null!;
    [Bound] private SceneObject m_requirements = null!;
    [Bound] private EvolutionRequirement m_requirement = null!;
    [Bound] private OfferGroup m_offer = null!;
    [Bound] private SceneObject m_sellGroup = null!;
    [Bound] private SceneObject m_sellButton = null!;
    [Bound] private PriceLabel m_sellPrice = null!;
    [Bound] private SceneObject m_scrapButton = null!;
    [Bound] private ControlGroup m_combineButton = null!;
    [Bound] private PriceLabel m_combinePrice = null!;
    /// <summary>
    /// Only Sell mode, together with an owned stack, brings up the buttons and the combine price.
    /// </summary>
    private ItemInfoDialog.Mode m_mode;
    private ItemInfoParams m_params = new();

    /// <summary>
    /// Prepare does nothing while this is null. If the icon shows just a type, its Item is null and
    /// the click handlers have no effect.
    /// </summary>
    public PieceIcon? SourceItem { get; set; }

    public static PieceInfoDialog Create(PieceIcon icon, ItemInfoDialog.Mode mode, ItemInfoParams? parameters = null)
    {
        var dialog = GetInstance<PieceInfoDialog>(DialogAssets.Require(nameof(PieceInfoDialog)));
        (dialog.SourceItem, dialog.m_mode, dialog.m_params) = (icon, mode, parameters ?? new());
        return dialog;
    }

    protected override void OnEnable()
    {
        this.Listen(InventoryController.OnItemUpdate, ItemUpdated);
        this.Listen(ZorthResources.OnChanged, ResourceChanged);
        Prepare();
        if (SourceItem?.Item is { } owned)
            InventoryController.MarkSeen(owned);
    }

    private void ItemUpdated(InventoryItemBase item)
    {
        // Compares references, so changes to other things in the inventory cause no rebuild.
        if (item == SourceItem?.Item)
            Prepare();
    }

    /// <summary>
    /// The type is ignored because any balance can decide whether the combine button is usable.
    /// </summary>
    private void ResourceChanged(Data.ResourceType.Type type) => Prepare();

    private void Prepare()
    {
        if (SourceItem is not { } source)
            return;
        var row = source.PieceData;
        // Null when the icon stands for a type only. The pips then show a single piece, for
        // example 1 of 10 for a stack size of 10, and the action group stays hidden.
        var owned = source.Item as InventoryPiece;
        var whole = PieceIcon.WholeOf(row);
        PieceIcon.ShowName(m_name, row);
        m_rarity.SetTextAndArguments(ItemInfoDialog.GetRarityName(row.Rarity));
        m_rarity.Text.Colour = ZorthColors.ForText(ZorthColors.Rarity(row.Rarity));
        m_head.Colour = ZorthColors.Rarity(row.Rarity) with { A = 0.55f };
        m_piecesNeeded.SetArguments(row.StackSize);
        (m_stack.Count, m_stack.Filled) = (row.StackSize, owned?.StackSize ?? 1);
        m_sourceRoot.DestroyChildren();
        // A new icon is created for the display, so the source icon keeps its parent, its click
        // action and its dragging.
        ShowWithoutActions(owned != null ? PieceIcon.Create(owned) : PieceIcon.Create(row), m_sourceRoot);
        PrepareResults(row, whole);
        // PrepareCombine only appends copies here, so without this step each refresh would list
        // the requirements once more. It runs in all modes so that no old rows remain.
        m_requirements.DestroyImmediateChildren();
        m_offer.Prepare(m_mode, m_params, ItemInfoParams.AvailableWithWeek);
        m_sellGroup.Active = m_mode == ItemInfoDialog.Mode.Sell && owned != null;
        // The flag was just set from a condition that includes owned != null, which is what
        // permits owned! below.
        if (m_sellGroup.Active)
            PrepareCombine(owned!, row);
    }

    private static void ShowWithoutActions(BaseItemIcon icon, SceneObject place)
    {
        icon.DisableDragging();
        icon.SetClickAction(null);
        icon.FillInto(place);
    }

    /// <summary>Shows all possible results. If there is only one, its picture stays hidden until the pieces are combined.</summary>
    private void PrepareResults(ItemPieceRow row, ItemRow? whole)
    {
        // CombinesInto may name a catalogue of results. If no catalogue is found, the piece has a
        // single result, given by whole.
        var several = CatalogRow.GetCatalog(row.CombinesInto);
        m_resultGrid.DestroyImmediateChildren();
        m_targetRoot.DestroyImmediateChildren();
        m_results.Active = several != null;
        m_targetRoot.Active = several == null;
        if (several == null)
        {
            // Without a row for the result, the target area stays visible but empty.
            if (whole == null)
                return;
            var icon = ItemIcon.Create(whole);
            // Has to follow Create, which sets the item's real picture; border and background
            // still show rarity and kind.
            icon.ShowAsUnknown();
            ShowWithoutActions(icon, m_targetRoot);
            return;
        }
        m_resultGrid.Require<GridLayout>().Columns = several.Count < FewResults ? 3 : 4;
        foreach (var entry in several)
        {
            // An entry without an icon is left out, though it still counts towards the column
            // choice above.
            if (BaseItemIcon.Create(entry.ItemID) is not { } icon)
                continue;
            icon.DisableDragging();
            icon.OpenInfoFromClick(ItemInfoDialog.Mode.View);
            icon.Object.SetParent(m_resultGrid);
        }
    }

    private void PrepareCombine(InventoryPiece owned, ItemPieceRow row)
    {
        // Selling and scrapping exclude each other: a row with a SalvageOutput gets the scrap
        // button, any other the sell button.
        m_sellButton.Active = string.IsNullOrEmpty(row.SalvageOutput);
        m_scrapButton.Active = !m_sellButton.Active;
        m_sellPrice.Prepare(owned.SalePrice, gain: true, overrideColor: true);
        // The first price belongs to the combine button and the others become requirement rows, so
        // three prices give one label and two rows. Without prices the label is hidden.
        m_combinePrice.Object.Active = row.Prices.Count > 0;
        if (row.Prices.Count > 0)
            m_combinePrice.Prepare(row.Prices[0], overrideColor: true);
        foreach (var price in row.Prices.Skip(1))
            m_requirement.Object.Copy(m_requirements).Require<EvolutionRequirement>().PrepareResource(price);
        // The stack must be full and each price must be covered, either by the balance or because
        // HardCurrency.Buys accepts its type. With no prices TrueForAll is true, so a full stack
        // is enough.
        UIUtils.SetInteractable(m_combineButton, owned.IsFull && row.Prices.TrueForAll(price => ZorthResources.Get(price.Type) >= price.Value || HardCurrency.Buys(price.Type)));
    }

    public void CombineClicked()
    {
        if (SourceItem?.Item is not InventoryPiece piece)
            return;
        // The result dialog is created before the request, from the piece as it was before
        // combining, but shown only in the callback. Until then this dialog stays open.
        var dialog = ItemCombinedDialog.Create(piece);
        InventoryController.Instance?.Combine(piece, () =>
        {
            Pop();
            dialog.Show();
        });
    }

    public void SellClicked()
    {
        if (SourceItem?.Item is { } item)
            InventoryController.Instance?.Sell(item);
    }

    public void ScrapClicked()
    {
        // The scrap dialog closes itself and the dialog directly below it once the player goes
        // through with it, so it has to be opened right on top of this one.
        if (SourceItem?.Item is { } item)
            ScrapItemDialog.Create(item).Show();
    }
}
