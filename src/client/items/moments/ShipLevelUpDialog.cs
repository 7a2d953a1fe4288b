/*
 * Fills the counting dialog of LevelUpDialog for a ship: Create shows the ship with its first
 * weapon and passes on levels and hit points, and OnLevelIncreased renews the burst at each level
 * counted.
 */
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Rules.Items;

namespace Zorth.Client.Items;

/// <summary>Shows a ship's new level and what it has improved.</summary>
public sealed class ShipLevelUpDialog : LevelUpDialog
{
    [Bound] private Turntable m_turntable = null!;
    [Bound] private SceneObject m_burst = null!;

    /// <param name="ship">The ship, which has its new level already.</param>
    public static ShipLevelUpDialog Create(InventoryShip ship, uint oldLevel, float oldValue, float newValue)
    {
        var dialog = GetInstance<ShipLevelUpDialog>(DialogAssets.Require(nameof(ShipLevelUpDialog)));
        var row = ship.ShipData;
        // Without an inventory or a first weapon the name is null, and ShipFigure.Make leaves the
        // hull unarmed.
        dialog.m_turntable.Show(ShipFigure.Make(row, InventoryController.Instance?.GetFirstWeapon(ship.Context)?.Prefab));
        var level = ship.Level;
        dialog.Prepare(() => ship.Level >= level, row.Name, (int)oldLevel, (int)level, oldValue, newValue, Content.Load<Sprite>("stats/stat_health"), "TEXT_HITPOINTS");
        return dialog;
    }

    protected override void OnLevelIncreased()
    {
        // Cleared first, as several levels may be counted in a row and their bursts would pile up.
        m_burst.DestroyChildren();
        BaseItemIcon.LoadOpenEffect(5)?.SetParent(m_burst);
    }
}
