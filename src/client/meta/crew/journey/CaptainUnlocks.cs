using Zorth.Client.Accounts;
using Zorth.Client.Items;
using Zorth.Data;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Crews;

/// <summary>Tells which features and ships player levels unlock. Features that don't exist in this version are left out.</summary>
public static class CaptainUnlocks
{
    private static bool CanBeOpened(CaptainLevelRewardRow row) => string.IsNullOrEmpty(row.Door) || Doors.Exists(row.Door);

    /// <summary>What a level unlocks, in the order in which it is shown.</summary>
    public static List<CaptainLevelRewardRow> Of(int level) => [.. StaticData.CaptainLevelRewards.Where(row => row.LevelID == level && CanBeOpened(row)).OrderBy(row => row.Order)];

    /// <summary>Whether the reward is a ship that the player doesn't have: the level only allows to buy it.</summary>
    public static bool IsForSale(CaptainLevelRewardRow row) =>
        BaseItemRow.GetRow<ShipRow>(row.Text) is { } ship && InventoryController.Instance?.ContainsItem(ship.ID) != true;

    /// <summary>The next level above the given one that unlocks something; null if there is none.</summary>
    public static int? NextLevel(uint level) =>
        StaticData.Captain.Where(row => row.LevelID > level && Of(row.LevelID).Count > 0).MinBy(row => row.LevelID)?.LevelID;

    /// <summary>The picture for a level. If that shows a feature which doesn't exist in this version, another unlocked one, or else gold.</summary>
    public static string? PictureOf(CaptainRow level) =>
        StaticData.CaptainLevelRewards.Any(row => row.LevelID == level.LevelID && row.Icon == level.HeroIcon && !CanBeOpened(row))
            ? Of(level.LevelID).FirstOrDefault()?.Icon ?? ZorthResources.GetLargeIconPath(ResourceType.Type.SC_ITEM) : level.HeroIcon;
}
