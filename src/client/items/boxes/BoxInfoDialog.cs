/*
 * Shows a box's name, icon and contents in columns, and starts its opening. Create stores the
 * source icon and the mode, which OnEnable needs when it calls Prepare. An update of the shown
 * item runs Prepare again, which rebuilds everything from the source icon. OpenClicked hands over
 * to BoxOpeningDialog, and this dialog is removed once the box is opened there.
 */
using Zorth.Engine;
using Zorth.Tables;
using Zorth.UI;

namespace Zorth.Meta;

/// <summary>What a box can hold; an owned one can be opened here.</summary>
public sealed class BoxInfoDialog : Dialog
{
    /// <summary>
    /// Raised whenever this dialog is enabled, after its contents are built, not when a box is
    /// opened.
    /// </summary>
    public static readonly ZorthEvent OnOpen = new();

    [Bound] private TextLocalizer m_name = null!;
    [Bound] private TextLocalizer m_description = null!;
    [Bound] private BoxIcon m_icon = null!;
    [Bound] private SceneObject m_openGroup = null!;
    [Bound] private SceneObject m_results = null!;
    /// <summary>
    /// This and m_entry are templates: Prepare copies them and activates the copies.
    /// </summary>
    [Bound] private SceneObject m_column = null!;
    [Bound] private SceneObject m_entry = null!;
    private ItemInfoDialog.Mode m_mode;

    public BoxIcon SourceItem { get; private set; } = null!;

    public static BoxInfoDialog Create(BoxIcon icon, ItemInfoDialog.Mode mode)
    {
        var dialog = GetInstance<BoxInfoDialog>(DialogAssets.Require("GachaBoxInfoDialog"));
        (dialog.SourceItem, dialog.m_mode) = (icon, mode);
        return dialog;
    }

    protected override void OnEnable()
    {
        this.Listen(InventoryController.OnItemUpdate, ItemUpdated);
        Prepare();
        OnOpen.Invoke();
    }

    private void ItemUpdated(InventoryItemBase item)
    {
        if (item == SourceItem.Item)
            Prepare();
    }

    private void Prepare()
    {
        var row = SourceItem.BoxData;
        m_name.SetTextAndArguments(row.Name);
        m_description.SetTextAndArguments(row.Description);
        m_icon.Prepare(SourceItem);
        m_icon.DisableDragging();
        m_icon.SetClickAction(null);
        // Besides Sell mode this takes an owned item or a dynamic row, the two cases that
        // OpenClicked can handle.
        m_openGroup.Active = m_mode == ItemInfoDialog.Mode.Sell && (SourceItem.Item != null || row.IsDynamic);
        // Cleared before the early return, so a box without descriptions keeps no old lines.
        m_results.DestroyChildren();
        if (BoxUIDescriptionRow.GetDescriptions(row.ContentDescription) is not { Count: > 0 } contents)
            return;
        // One to three lines get a column each, four get two columns, and more get three.
        var columns = Enumerable.Range(0, contents.Count == 4 ? 2 : Math.Min(3, contents.Count)).Select(_ => m_column.Copy(m_results)).ToList();
        foreach (var column in columns)
            column.Active = true;
        // Lines are dealt out in turn. Five lines go to columns 0, 1, 2, 0 and 2.
        foreach (var (i, content) in contents.Index())
        {
            // The last line stands in the last column, once each has one.
            var place = i >= columns.Count && i == contents.Count - 1 ? columns.Count - 1 : i % columns.Count;
            var entry = m_entry.Copy(columns[place]);
            entry.Active = true;
            entry.Require<BoxContent>().Prepare(content, true);
        }
    }

    public void OpenClicked()
    {
        // The handler is added after Create, because preparing the opening dialog sets OnOpened to
        // null.
        void Open(BoxOpeningDialog dialog)
        {
            // The opened box has no more to tell.
            dialog.OnOpened += () => DialogManager.Instance?.RemoveDialog(Object);
            dialog.Show();
        }
        var row = SourceItem.BoxData;
        // An owned box is tested first, so it goes through the inventory check even if its row is
        // dynamic.
        if (SourceItem.Item is InventoryBox box)
            InventoryController.Instance?.OutOfInventoryCheck(row.InventoryNeed, () => Open(BoxOpeningDialog.Create(box, 1, 1, null)), null);
        else if (row.IsDynamic)
            Open(BoxOpeningDialog.Create(row, 1, 1, null));
    }
}
