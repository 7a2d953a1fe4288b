namespace Zorth.Rules.Tables;

/// <summary>
/// Makes dictionaries that find rows by a key. Each load of the tables makes new dictionaries instead of changing the old ones, since other threads
/// may be reading those. Of rows with the same key the last one counts.
/// </summary>
internal static class Lookup
{
    public static Dictionary<TKey, TRow> Map<TKey, TRow>(IEnumerable<TRow> rows, Func<TRow, TKey> key) where TKey : notnull
    {
        var map = new Dictionary<TKey, TRow>();
        foreach (var row in rows)
            map[key(row)] = row;
        return map;
    }

    public static Dictionary<TKey, List<TRow>> Group<TKey, TRow>(IEnumerable<TRow> rows, Func<TRow, TKey> key) where TKey : notnull
    {
        var map = new Dictionary<TKey, List<TRow>>();
        foreach (var row in rows)
            Append(map, key(row), row);
        return map;
    }

    public static void Append<TKey, TRow>(Dictionary<TKey, List<TRow>> map, TKey key, TRow row) where TKey : notnull
    {
        if (!map.TryGetValue(key, out var list))
            map.Add(key, list = []);
        list.Add(row);
    }
}
