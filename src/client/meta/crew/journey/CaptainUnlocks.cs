using Zorth.Client.Accounts;
using Zorth.Client.Items;
using Zorth.Data;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Crews;

/// <summary>What captain levels open. What has no door yet isn't promised.</summary>
public static class CaptainUnlocks
{
    private static bool CanBeOpened(CaptainLevelRewardRow row) => string.IsNullOrEmpty(row.Door) || Doors.Exists(row.Door);

    /// <summary>In the order in which they are shown.</summary>
    public static List<CaptainLevelRewardRow> Of(int level) => [.. StaticData.CaptainLevelRewards.Where(row => row.LevelID == level && CanBeOpened(row)).OrderBy(row => row.Order)];

    /// <summary>A ship isn't given: from her level on she can be bought.</summary>
    public static bool IsForSale(CaptainLevelRewardRow row) =>
        BaseItemRow.GetRow<ShipRow>(row.Text) is { } ship && InventoryController.Instance?.ContainsItem(ship.ID) != true;

    /// <summary>The next level above this one that opens something; null if none does.</summary>
    public static int? NextLevel(uint level) =>
        StaticData.Captain.Where(row => row.LevelID > level && Of(row.LevelID).Count > 0).MinBy(row => row.LevelID)?.LevelID;

    /// <summary>The picture that stands for a level; gold, which all of them pay, for one whose picture can't be opened yet.</summary>
    public static string? PictureOf(CaptainRow level) =>
        StaticData.CaptainLevelRewards.Any(row => row.LevelID == level.LevelID && row.Icon == level.HeroIcon && !CanBeOpened(row))
            ? Of(level.LevelID).FirstOrDefault()?.Icon ?? ZorthResources.GetLargeIconPath(ResourceType.Type.SC_ITEM) : level.HeroIcon;
}
