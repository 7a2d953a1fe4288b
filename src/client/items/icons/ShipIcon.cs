/*
 * Shows a ship either as the player owns it, with its level, or as a mere type without one. Both
 * ways end in Prepare(uint, uint?), which looks up the row and fills whichever labels the template
 * has.
 */
using Zorth.Client.Platform;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Rules.Items;
using Zorth.Rules.Tables;

namespace Zorth.Client.Items;

/// <summary>A ship's picture with its name and level.</summary>
public sealed class ShipIcon : BaseItemIcon
{
    [Bound] private Image m_icon = null!;
    [Bound] private TextLocalizer? m_name;
    [Bound] private TextLocalizer? m_level;

    public static ShipIcon Create(InventoryShip ship)
    {
        var icon = FromTemplate<ShipIcon>();
        icon.Prepare(ship);
        return icon;
    }

    public static ShipIcon Create(ShipRow row) => Create(row.ID);

    public static new ShipIcon Create(uint id)
    {
        var icon = FromTemplate<ShipIcon>();
        icon.Prepare(id, null);
        return icon;
    }

    public void Prepare(InventoryShip ship)
    {
        Item = ship;
        // The level comes from the owned ship; the other callers pass null.
        Prepare(ship.TypeID, ship.Level);
    }

    public void Prepare(ShipRow row) => Prepare(row.ID, null);

    public void Prepare(uint id, uint? level)
    {
        var row = BaseItemRow.GetRow<ShipRow>(id) ?? throw new KeyNotFoundException($"There is no ship {id}");
        SetRow(row);
        m_icon.Sprite = LargeIcon(row);
        m_name?.SetTextAndArguments(row.Name);
        // A template without a level label is finished here. Otherwise a null level hides the
        // label, so that none is shown for a mere type.
        if (m_level == null)
            return;
        m_level.Object.Active = level != null;
        m_level.SetArguments(level);
    }

    /// <summary>
    /// Only a null Icon falls back to IDText; an empty one doesn't.
    /// </summary>
    public static Sprite? LargeIcon(ShipRow row) => SceneAssets.GetOrDefault<Sprite>(AssetPaths.ShipIconsLarge + (row.Icon ?? row.IDText));

    public static Sprite? SmallIcon(ShipRow row) => SceneAssets.GetOrDefault<Sprite>(AssetPaths.ShipIconsSmall + (row.Icon ?? row.IDText));
}
