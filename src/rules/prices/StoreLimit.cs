using Zorth.Data;
using Zorth.Rules.Tables;

namespace Zorth.Rules.Prices;

/// <summary>How much of a resource a captain can store.</summary>
public static class StoreLimit
{
    /// <summary>The largest amount of a resource that a captain of this level can store; null if there is no limit.</summary>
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

    /// <summary>How much of a reward a captain receives. With overflow it is all of it as long as there is any room, else only what fits.</summary>
    public static int LimitReward(int? limit, int total, int amount, bool allowOverflow)
    {
        var room = limit is { } max ? Math.Max(max - total, 0) : int.MaxValue;
        return room >= amount || allowOverflow && room > 0 ? amount : room;
    }
}
