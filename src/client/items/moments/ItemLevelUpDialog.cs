/*
 * Fills the counting dialog of LevelUpDialog for an item: Create shows its model and colour and
 * hands names, levels and values to Prepare, and OnLevelIncreased renews a burst for each level
 * counted.
 */
using Zorth.Client.Platform;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Rules.Items;

namespace Zorth.Client.Items;

/// <summary>Shows an item's new level and what it has improved.</summary>
public sealed class ItemLevelUpDialog : LevelUpDialog
{
    [Bound] private Image m_shade = null!;
    [Bound] private Turntable m_turntable = null!;
    [Bound] private SceneObject m_burst = null!;
    private int m_rarity;

    /// <param name="item">The item, which has its new level already.</param>
    public static ItemLevelUpDialog Create(InventoryItem item, int oldLevel, float oldValue, float newValue)
    {
        var dialog = GetInstance<ItemLevelUpDialog>(DialogAssets.Require(nameof(ItemLevelUpDialog)));
        var row = item.ItemData;
        dialog.m_rarity = row.Rarity;
        dialog.m_shade.Colour = ZorthColors.Rarity(row.Rarity);
        dialog.m_turntable.Show(ItemIcon.LoadIcon(row)?.Model);
        // Fixed now, while the condition below reads the item anew: with 12 kept here, a fall to
        // 11 closes the dialog, and a rise to 13 doesn't.
        var level = item.VisualLevel;
        dialog.Prepare(() => item.VisualLevel >= level, row.Name, oldLevel, level, oldValue, newValue, SceneAssets.Get<Sprite>(row.ValueIcon ?? ""), row.ValueName ?? "");
        return dialog;
    }

    protected override void OnLevelIncreased()
    {
        m_burst.DestroyChildren();
        BaseItemIcon.LoadOpenEffect(m_rarity)?.SetParent(m_burst);
    }
}
