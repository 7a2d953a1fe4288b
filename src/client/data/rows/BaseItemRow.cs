using Zorth.Data;

namespace Zorth.Tables;

/// <summary>What can be owned. All kinds share one range of ids and one set of look-ups.</summary>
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

    private sealed class Lookups
    {
        public readonly Dictionary<uint, ItemCategory> TypeMap = [];
        public readonly Dictionary<string, ItemCategory> TypeMapStr = [];
        public readonly Dictionary<uint, BaseItemRow> RowMap = [];
        public readonly Dictionary<string, BaseItemRow> RowMapStr = [];
    }

    // While tables are being read, the old ones answer: another thread may be asking.
    private static Lookups s_known = new(), s_coming = s_known;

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

    /// <summary>The kind of an item; throws for an id that no table has.</summary>
    public static ItemCategory GetType(uint id) => s_known.TypeMap[id];

    public static ItemCategory GetType(string id) => s_known.TypeMapStr[id];

    /// <summary>The row of an item, or null if there is none or it is of another kind.</summary>
    public static T? GetRow<T>(uint id) where T : BaseItemRow => s_known.RowMap.GetValueOrDefault(id) as T;

    public static T? GetRow<T>(string? id) where T : BaseItemRow => id == null ? null : s_known.RowMapStr.GetValueOrDefault(id) as T;

    /// <summary>Items registered from now on count once they are published.</summary>
    internal static void Clear() => s_coming = new Lookups();

    internal static void Publish() => s_known = s_coming;

    /// <summary>A later item takes the place of an earlier one with the same id.</summary>
    protected static void Register(BaseItemRow row, ItemCategory category)
    {
        s_coming.TypeMap[row.ID] = category;
        s_coming.TypeMapStr[row.IDText] = category;
        s_coming.RowMap[row.ID] = row;
        s_coming.RowMapStr[row.IDText] = row;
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
