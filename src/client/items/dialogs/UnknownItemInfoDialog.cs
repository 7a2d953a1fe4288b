/*
 * Fills one group of icons per slot colour from the catalogue for that colour and the given
 * rarity. Create does all the work through Prepare, so the dialog needs no events and is complete
 * before it is shown.
 */
using System.Globalization;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Items;

/// <summary>Shows all items that a random item of a rarity can be, grouped by kind of slot.</summary>
public sealed class UnknownItemInfoDialog : Dialog
{
    /// <summary>
    /// Item count from which a grid gets four columns: 3 items stay in 3 columns, 4 items fill one
    /// row of 4.
    /// </summary>
    private const int FewItems = 4;

    /// <summary>
    /// The position links a colour to its entries in m_groups and m_layoutGroups, so all three must
    /// keep the same order, and both lists need at least as many entries. The words are also part
    /// of the catalogue names.
    /// </summary>
    private static readonly string[] s_colours = ["red", "yellow", "blue", "green", "teal"];

    [Bound] private Image m_head = null!;
    [Bound] private Image m_icon = null!;
    [Bound] private TextLocalizer m_name = null!;
    [Bound] private TextLocalizer m_rarity = null!;

    /// <summary>One group for each colour, which stands for a kind of slot.</summary>
    [Bound] private List<SceneObject> m_groups = [];
    [Bound] private List<GridLayout> m_layoutGroups = [];

    public static UnknownItemInfoDialog Create(string? name, int rarity, Sprite? picture)
    {
        var dialog = GetInstance<UnknownItemInfoDialog>(DialogAssets.Require(nameof(UnknownItemInfoDialog)));
        dialog.Prepare(name, rarity, picture);
        return dialog;
    }

    private void Prepare(string? name, int rarity, Sprite? picture)
    {
        m_name.SetTextAndArguments(name);
        m_rarity.SetTextAndArguments(ItemInfoDialog.GetRarityName(rarity));
        m_rarity.Text.Colour = ZorthColors.ForText(ZorthColors.Rarity(rarity));
        m_head.Colour = ZorthColors.Rarity(rarity);
        m_icon.Sprite = picture;
        for (var i = 0; i < s_colours.Length; i++)
        {
            // Green at rarity 3, for instance, reads catalog_items_green_R3.
            var items = CatalogRow.GetCatalog(string.Create(CultureInfo.InvariantCulture, $"catalog_items_{s_colours[i]}_R{rarity}"));
            // A colour with a missing or empty catalogue disappears as a whole.
            m_groups[i].Active = items is { Count: > 0 };
            var grid = m_layoutGroups[i];
            grid.Object.DestroyImmediateChildren();
            // For a missing catalogue the comparison with null is false, which gives 4 columns in
            // a group that is hidden anyway.
            grid.Columns = items?.Count < FewItems ? 3 : 4;
            foreach (var entry in items ?? [])
            {
                if (BaseItemIcon.Create(entry.ItemID) is not { } icon)
                    continue;
                icon.DisableDragging();
                icon.OpenInfoFromClick(ItemInfoDialog.Mode.View);
                icon.Object.SetParent(grid.Object);
            }
        }
    }
}
