using Zorth.Data;

namespace Zorth.Rules.Tables;

/// <summary>The base of all things that players can own. All categories share one range of ids, so a row can be found by its id alone.</summary>
public abstract class BaseItemRow : BaseRow
{
    public enum ItemCategory
    {
        Item = 0,
        Perk = 1,
        Ship = 2,
        Box = 3,
        Piece = 4,
        Skin = 5,
    }

    /// <summary>All rows by number and by text id.</summary>
    private sealed class ItemMaps
    {
        public readonly Dictionary<uint, (BaseItemRow Row, ItemCategory Category)> ByNumber = [];
        public readonly Dictionary<string, (BaseItemRow Row, ItemCategory Category)> ByText = [];
    }

    private static ItemMaps s_items = new();
    private static ItemMaps? s_loading;

    /// <summary>Unique among all kinds: the number in the file plus the offset of its kind.</summary>
    public uint ID;
    public string IDText = "";

    /// <summary>The id of the name's text.</summary>
    public string Name = "";
    public uint BuyPrice;
    public uint SellPrice;
    public ResourceType.Type BuyCurrency;
    public int Rarity;

    public ResourceType.Type SellCurrency => BuyCurrency;

    /// <summary>The category of an item; throws for an id that no table has.</summary>
    public static ItemCategory GetType(uint id) => s_items.ByNumber[id].Category;

    public static ItemCategory GetType(string id) => s_items.ByText[id].Category;

    /// <summary>The category of an item; null for an id that no table has.</summary>
    public static ItemCategory? FindType(uint id) => s_items.ByNumber.TryGetValue(id, out var item) ? item.Category : null;

    /// <summary>The row of an item; null if there is none or it is of another type.</summary>
    public static T? GetRow<T>(uint id) where T : BaseItemRow => s_items.ByNumber.GetValueOrDefault(id).Row as T;

    public static T? GetRow<T>(string? id) where T : BaseItemRow => id == null ? null : s_items.ByText.GetValueOrDefault(id).Row as T;

    /// <summary>Runs a load of the tables and collects their items. Until it is complete, searches find the old ones.</summary>
    internal static void Load(Action load)
    {
        s_loading = new ItemMaps();
        try
        {
            load();
            s_items = s_loading;
        }
        finally
        {
            s_loading = null;
        }
    }

    /// <summary>Adds an item, in place of an earlier one with the same id.</summary>
    protected static void Register(BaseItemRow row, ItemCategory category)
    {
        var items = s_loading ?? s_items;
        items.ByNumber[row.ID] = (row, category);
        items.ByText[row.IDText] = (row, category);
    }

    protected static void Register<T>(DataTable<T> table, uint offset, ItemCategory category) where T : BaseItemRow, IRow<T>, new()
    {
        foreach (var row in table)
        {
            row.ID += offset;
            Register(row, category);
        }
    }
}
