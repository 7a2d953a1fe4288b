namespace Zorth.Tables;

/// <summary>Fills the look-ups of a row type anew. Of rows with the same key the last one counts.</summary>
internal static class Lookup
{
    public static void Fill<TKey, TRow>(Dictionary<TKey, TRow> map, DataTable<TRow> table, Func<TRow, TKey> key)
        where TKey : notnull where TRow : BaseRow, IRow<TRow>, new()
    {
        map.Clear();
        foreach (var row in table)
            map[key(row)] = row;
    }

    public static void Group<TKey, TRow>(Dictionary<TKey, List<TRow>> map, DataTable<TRow> table, Func<TRow, TKey> key)
        where TKey : notnull where TRow : BaseRow, IRow<TRow>, new()
    {
        map.Clear();
        foreach (var row in table)
            Append(map, key(row), row);
    }

    public static void Append<TKey, TRow>(Dictionary<TKey, List<TRow>> map, TKey key, TRow row) where TKey : notnull
    {
        if (!map.TryGetValue(key, out var list))
            map.Add(key, list = []);
        list.Add(row);
    }
}
