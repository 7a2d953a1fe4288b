using Zorth.Client.Accounts;
using Zorth.Rules.Items;
using Zorth.Rules.Tables;

namespace Zorth.Client.Items;

/// <summary>Looks up which skin a type of ship has, and which ones the player owns for it. Returns null, never an error, if there is no answer.</summary>
public static class ShipSkinsUtils
{
    private const string SkinTutorialStatus = "skin.tutorial.status";
    private const uint FirstSkin = 600000;
    private const uint Worn = 1;

    private sealed class State { public bool IsTutorialActive; }

    /// <summary>Whether the tutorial about skins is running and waits for the player to equip the first one.</summary>
    public static bool IsSkinTutorialActive
    {
        get => Account.Current.Get<State>().IsTutorialActive;
        set => Account.Current.Get<State>().IsTutorialActive = value;
    }

    public static bool IsSkinsTutorialDone
    {
        get => ZorthPrefs.GetBool(SkinTutorialStatus);
        set => ZorthPrefs.SetBool(SkinTutorialStatus, value);
    }

    /// <summary>The number of a type of ship; 0 if there is none of that name.</summary>
    public static uint GetShipId(string? shipType) => ShipNumbers.Of(shipType);

    public static string? GetShipType(uint shipId) => ShipNumbers.NameOf(shipId);

    public static InventoryItem? GetAppliedSkinAsInventoryItem(string? shipType)
    {
        if (string.IsNullOrEmpty(shipType) || InventoryController.Instance is not { } inventory)
            return null;
        var ship = GetShipId(shipType);
        var worn = inventory.Items.Values.OfType<InventoryItem>().Where(item =>
            item.Context == InventoryItemBase.Skins && item.TypeID >= FirstSkin && item.TotalXP == ship && item.PowerScore == Worn
            && item.BaseData is ShipSkinsRow row && row.ShipType == shipType).Take(2).ToList();
        return worn is [var only] ? only : null;
    }

    public static ShipSkinsRow? GetAppliedSkinFromInventory(string? shipType) => GetAppliedSkinAsInventoryItem(shipType)?.BaseData as ShipSkinsRow;

    public static List<InventoryItem> GetAllSkinsFromInventoryForShip(string shipType) =>
        InventoryController.Instance is not { } inventory ? [] :
        [.. StaticData.ShipSkins.Where(row => row.ShipType == shipType).OrderBy(row => row.ID).SelectMany(row => inventory.GetItemsOfType(row.ID).OfType<InventoryItem>())];

    public static ShipSkinsRow? GetShipSkinInfoById(uint skinId) =>
        skinId != 0 && StaticData.ShipSkins.Where(row => row.ID == skinId).Take(2).ToList() is [var only] ? only : null;
}
