using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Rules.Items;

/// <summary>A ship that a player owns. Its experience counts the levels after the first, so level 1 has 0.</summary>
public sealed class InventoryShip : InventoryItemBase
{
    private uint m_xp;

    public ShipRow ShipData => (ShipRow)BaseData;

    public uint Level => CalcLevel(m_xp);

    public uint MaxLevel => Levels.Count == 0 ? 0 : Levels.Max(row => row.Level);

    public bool IsMaxLevel => Level == MaxLevel;

    public float PowerLevel => Row(ShipData, Level)?.PowerLevel ?? 0;

    public override int Power => (int)MathF.Floor(PowerLevel);

    public float Health => Row(ShipData, Level)?.HP ?? 0;

    /// <summary>What the next level costs.</summary>
    public Price UpgradePrice => Row(ShipData, Level) is { } now ? new Price(now.UpgradeCurrency, now.UpgradeCost) : default;

    private List<ShipLevelRow> Levels => ShipLevelRow.GetLevelsForShip(ShipData.IDText);

    private static ShipLevelRow? Row(ShipRow ship, uint level) => ShipLevelRow.GetLevelsForShip(ship.IDText).Find(row => row.Level == level);

    public static uint CalcLevel(uint xp) => xp + 1;

    public static uint XPForLevel(uint level) => level - 1;

    public static uint CalculateMaxLevel(uint id) => ShipLevelRow.GetLevelsForShip(BaseItemRow.GetRow<ShipRow>(id)!.IDText).Max(row => row.Level);

    public static float CalculatePowerLevel(uint id, uint xp) => Row(BaseItemRow.GetRow<ShipRow>(id)!, CalcLevel(xp))?.PowerLevel ?? 0;

    public static float CalculateHealth(uint id, uint xp) => Row(BaseItemRow.GetRow<ShipRow>(id)!, CalcLevel(xp))?.HP ?? 0;

    public override void Refresh(Item item)
    {
        base.Refresh(item);
        if (item.xpSpecified)
            m_xp = item.xp;
    }

    /// <summary>Whether there is a next level that a captain of this level may buy.</summary>
    public bool HasNextLevel(uint captainLevel) => Row(ShipData, Level + 1) is { } next && captainLevel >= next.MinCaptainLevel;
}
