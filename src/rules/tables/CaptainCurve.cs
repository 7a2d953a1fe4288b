namespace Zorth.Rules.Tables;

/// <summary>Converts experience to captain levels.</summary>
public static class CaptainCurve
{
    /// <summary>The captain level for a total of experience.</summary>
    public static uint CaptainLevel(uint xp)
    {
        var highest = 1;
        foreach (var row in StaticData.Captain.OrderBy(row => row.LevelID))
        {
            if (xp <= row.XPReq)
                return (uint)Math.Max(row.LevelID - 1, 1);
            xp -= row.XPReq;
            highest = row.LevelID;
        }
        return (uint)highest;
    }

    /// <summary>The part of a total of experience that was gained since a level was reached.</summary>
    public static uint CaptainXP(uint xp, uint level)
    {
        var below = 0u;
        foreach (var row in StaticData.Captain)
        {
            if (row.LevelID <= level)
                below += row.XPReq;
        }
        return xp > below ? xp - below : 0;
    }

    /// <summary>How much experience a level takes from its start to the next one; throws for the highest level.</summary>
    public static uint CaptainXPMax(uint level) => StaticData.Captain.Data.Single(row => row.LevelID == level + 1).XPReq;

    public static bool IsCaptainMaxLevel(uint level)
    {
        foreach (var row in StaticData.Captain)
        {
            if (row.LevelID > level)
                return false;
        }
        return true;
    }
}
