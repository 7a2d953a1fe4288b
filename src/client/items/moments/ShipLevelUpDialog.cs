using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Rules.Items;

namespace Zorth.Client.Items;

/// <summary>A ship's new level.</summary>
public sealed class ShipLevelUpDialog : LevelUpDialog
{
    [Bound] private Turntable m_turntable = null!;
    [Bound] private SceneObject m_burst = null!;

    /// <param name="ship">As she is now.</param>
    public static ShipLevelUpDialog Create(InventoryShip ship, uint oldLevel, float oldValue, float newValue)
    {
        var dialog = GetInstance<ShipLevelUpDialog>(DialogAssets.Require(nameof(ShipLevelUpDialog)));
        var row = ship.ShipData;
        dialog.m_turntable.Show(ShipFigure.Make(row, InventoryController.Instance?.GetFirstWeapon(ship.Context)?.Prefab));
        var level = ship.Level;
        dialog.Prepare(() => ship.Level >= level, row.Name, (int)oldLevel, (int)level, oldValue, newValue, Content.Load<Sprite>("stats/stat_health"), "TEXT_HITPOINTS");
        return dialog;
    }

    protected override void OnLevelIncreased()
    {
        m_burst.DestroyChildren();
        BaseItemIcon.LoadOpenEffect(5)?.SetParent(m_burst);
    }
}
