using Zorth.Tables;

namespace Zorth.Meta;

/// <summary>From experience to captain levels.</summary>
public static class CaptainCurve
{
    /// <summary>The captain level of a total of experience.</summary>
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
}
