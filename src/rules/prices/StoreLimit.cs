using Zorth.Data;
using Zorth.Rules.Tables;

namespace Zorth.Rules.Prices;

/// <summary>How much of a resource a captain can store.</summary>
public static class StoreLimit
{
    /// <summary>The most that rewards fill up to; null for what has no limit.</summary>
    public static int? Of(ResourceType.Type type, int captainLevel)
    {
        if (StaticData.Resources.SingleOrDefault(row => row.ResourceID == type)?.Cap is { } cap)
            return cap;
        var level = StaticData.Captain[captainLevel - 1];
        return type switch
        {
            ResourceType.Type.SC_CREW => level.SCCrewLimit,
            ResourceType.Type.SC_ITEM => level.SCItemLimit,
            ResourceType.Type.VICTORY_TOKEN => level.VictoryTokenLimit,
            _ => null,
        };
    }

    /// <summary>What of a reward is taken. With overflow the last one is taken whole, however little room there is.</summary>
    public static int Take(int? limit, int total, int amount, bool allowOverflow)
    {
        var room = limit is { } most ? Math.Max(most - total, 0) : int.MaxValue;
        return room >= amount || allowOverflow && room > 0 ? amount : room;
    }
}
