/*
 * Shows a box's contents together with the ways to get or open it, depending on the mode and on
 * the deal that m_terms returns. OnEnable subscribes to changes and calls Prepare, which fills the
 * head, then the terms through ShowTerms and the list through ShowContents. ShowContents spreads
 * the lines over columns and lets ShareHeight size them once all are filled. m_deal holds the
 * terms shown last, and BuyClicked acts on them.
 */
using Zorth.Client.Platform;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Rules.Items;
using Zorth.Rules.Tables;

namespace Zorth.Client.Items;

/// <summary>Shows what a box can contain. An owned box can be opened here, one that is for sale can be bought.</summary>
public sealed class BoxInfoDialog : Dialog
{
    /// <summary>The room that the contents leave for the payment notice where it is shown.</summary>
    private const float NoticeRoom = 150;

    public static readonly ZorthEvent OnOpen = new();

    [Bound] private TextLocalizer m_name = null!;
    [Bound] private TextLocalizer m_description = null!;
    [Bound] private BoxIcon m_icon = null!;
    [Bound] private List<Graphic> m_stage = [];
    [Bound] private SceneObject m_openGroup = null!;
    [Bound] private SceneObject m_buyGroup = null!;
    [Bound] private OfferGroup m_offer = null!;
    [Bound] private SceneObject m_buyButton = null!;
    [Bound] private PriceLabel m_buyPriceLabel = null!;
    [Bound] private SceneObject m_availabilityButton = null!;
    [Bound] private CountdownTimer m_availabilityTimer = null!;
    [Bound] private SceneObject m_notice = null!;
    [Bound] private SceneObject m_results = null!;
    [Bound] private SceneObject m_column = null!;
    [Bound] private SceneObject m_entry = null!;
    [Bound] private SceneObject m_oddsEntry = null!;
    private ItemInfoDialog.Mode m_mode;
    /// <summary>
    /// Asked again at each ShowTerms, so that the dialog can follow deals that change while it is
    /// open.
    /// </summary>
    private Func<Deal?>? m_terms;
    private Deal? m_deal;
    private ItemInfoParams m_params = new();

    public BoxIcon SourceItem { get; private set; } = null!;

    /// <param name="terms">Returns the terms on which the box can be bought. Called each time the dialog is shown; null if the box isn't for sale.</param>
    /// <param name="parameters">For a box of the calendar: when it can be claimed, and how.</param>
    public static BoxInfoDialog Create(BoxIcon icon, ItemInfoDialog.Mode mode, Func<Deal?>? terms = null, ItemInfoParams? parameters = null)
    {
        // OnEnable reads these fields, so they have to be set before the dialog is shown.
        var dialog = GetInstance<BoxInfoDialog>(DialogAssets.Require("GachaBoxInfoDialog"));
        (dialog.SourceItem, dialog.m_mode, dialog.m_terms, dialog.m_params) = (icon, mode, terms, parameters ?? new());
        return dialog;
    }

    protected override void OnEnable()
    {
        this.Listen(InventoryController.OnItemUpdate, ItemUpdated);
        this.Listen(Deal.OnChanged, DealsChanged);
        Prepare();
        OnOpen.Invoke();
    }

    private void ItemUpdated(InventoryItemBase item)
    {
        if (item == SourceItem.Item)
            Prepare();
    }

    private void DealsChanged()
    {
        // In this mode the new terms are fetched in place. In other modes a dialog that shows a
        // purchase or an offer closes instead, and one that shows neither stays as it is.
        if (m_mode == ItemInfoDialog.Mode.Gacha)
            ShowTerms();
        else if (m_buyGroup.Active || m_offer.Object.Active)
            Close();
    }

    private void Prepare()
    {
        var row = SourceItem.BoxData;
        m_name.SetTextAndArguments(row.Name);
        m_icon.Prepare(SourceItem);
        m_icon.DisableDragging();
        m_icon.SetClickAction(null);
        m_icon.ShowPictureOnly();
        foreach (var ground in m_stage)
            ground.Colour = ZorthColors.Rarity(row.Rarity) with { A = ground.Colour.A };
        ShowTerms();
        ShowContents(row);
    }

    private void ShowTerms()
    {
        m_deal = m_terms?.Invoke();
        m_description.SetTextAndArguments(m_deal?.DescriptionId ?? SourceItem.BoxData.Description);
        // An owned box or a dynamic one can be opened, the same two cases that OpenClicked tells
        // apart.
        m_openGroup.Active = m_mode == ItemInfoDialog.Mode.Sell && (SourceItem.Item != null || SourceItem.BoxData.IsDynamic);
        m_buyGroup.Active = m_deal != null;
        m_offer.Object.Active = m_mode == ItemInfoDialog.Mode.Calendar;
        if (m_offer.Object.Active)
            m_offer.Prepare(m_mode, m_params, ItemInfoParams.AvailableWithWeek);
        UIUtils.TogglePSANotice(m_notice, m_deal?.Price.Type ?? 0, isIAP: false);
        // Without a deal the buy group is hidden already, and there are no terms to fill it with.
        if (m_deal is not { } deal)
            return;
        m_buyButton.Active = deal.Take != null;
        m_buyPriceLabel.Prepare(deal.Price, overrideColor: true, showZeroAsFree: true);
        // The buy button and this one exclude each other. If the deal can't be taken and has no
        // frame either, both are hidden.
        m_availabilityButton.Active = deal is { Take: null, AvailableAtFrame: not null };
        if (deal.AvailableAtFrame is { } frame)
            m_availabilityTimer.TargetFrame = frame;
    }

    private void ShowContents(ItemBoxRow box)
    {
        m_results.DestroyChildren();
        if (m_results.Get<HorizontalLayout>() is { } layout)
            layout.Padding = layout.Padding with { Right = PaymentServices.IsPaymentServicesActApplicable ? NoticeRoom : 0 };
        if (BoxUIDescriptionRow.GetDescriptions(box.ContentDescription) is not { Count: > 0 } contents)
            return;
        // Up to three contents get a column each, four make two columns of two, and five or more
        // use three columns.
        var columns = Enumerable.Range(0, contents.Count == 4 ? 2 : Math.Min(3, contents.Count)).Select(_ => m_column.Copy(m_results)).ToList();
        foreach (var column in columns)
            column.Active = true;
        // Lines are dealt out in turn. With five contents the columns are 0, 1, 2, 0 and then 2
        // instead of 1, because the last line is moved.
        foreach (var (i, content) in contents.Index())
        {
            // Once each column has a line, the last line goes to the last column.
            var place = i >= columns.Count && i == contents.Count - 1 ? columns.Count - 1 : i % columns.Count;
            var entry = (BoxContent.HasOdds(content) ? m_oddsEntry : m_entry).Copy(columns[place]);
            entry.Active = true;
            entry.Require<BoxContent>().Prepare(content, true);
        }
        // Runs after all lines are prepared, since it counts a column's children and reads their
        // HeightOfOdds. The row count is rounded up: five contents in three columns give (5 + 3 -
        // 1) / 3 = 2.
        foreach (var column in columns)
            ShareHeight(column, (contents.Count + columns.Count - 1) / columns.Count);
    }

    /// <summary>Gives all lines of a column the same height, except for long lists of chances, which get the height that they need.</summary>
    private void ShareHeight(SceneObject column, int rows)
    {
        const float gap = 18, highest = 640;
        column.Require<VerticalLayout>().Alignment = rows == 1 ? Alignment.Centre : Alignment.Top;
        var entries = column.Children.Select(child => (Element: child.Require<LayoutElement>(), child.Require<BoxContent>().HeightOfOdds)).ToList();
        // What is left for the lines after the gaps. Taking at least the common row count keeps
        // the lines of a shorter column as high as those beside it.
        var room = m_results.Rect.Height - gap * (Math.Max(rows, entries.Count) - 1);
        var usual = Math.Min(highest, room / Math.Max(rows, entries.Count));
        // With a height of 618 and two rows, the room is 600 and the usual height 300. A list of
        // chances that needs 362 gets it, and the other line gets the remaining 238.
        var odds = entries.Where(entry => entry.HeightOfOdds > usual).ToList();
        foreach (var (element, height) in entries)
            element.PreferredHeight = height > usual ? height : odds.Count == 0 ? usual : Math.Min(usual, (room - odds.Sum(entry => entry.HeightOfOdds)) / Math.Max(1, entries.Count - odds.Count));
    }

    /// <summary>
    /// Does nothing while there is no deal or it can't be taken.
    /// </summary>
    public void BuyClicked() => m_deal?.Take?.Invoke();

    public void OpenClicked()
    {
        void Open(BoxOpeningDialog dialog)
        {
            // There is nothing more to show about an opened box.
            dialog.OnOpened += Pop;
            dialog.Show();
        }
        var row = SourceItem.BoxData;
        // An owned box opens only through the inventory's check, which gets the opening as a
        // callback. A dynamic box has no inventory item here and is opened from its row.
        if (SourceItem.Item is InventoryBox box)
            InventoryController.Instance?.OutOfInventoryCheck(row.InventoryNeed, () => Open(BoxOpeningDialog.Create(box, 1, 1, null)), null);
        else if (row.IsDynamic)
            Open(BoxOpeningDialog.Create(row, 1, 1, null));
    }
}
