using Zorth.Battle;
using Zorth.Engine;

namespace Zorth.Meta;

/// <summary>How often casual battles and free-for-alls were played today; rewards shrink with it.</summary>
public static class DailyMatches
{
    private const long Day = 86400;

    /// <summary>The server's time as the calendar last told it.</summary>
    public static Func<long> ServerTime { get; set; } = () => GameTime.UtcNow.ToUnixTimeSeconds();

    public static int Casual
    {
        get
        {
            if (ServerTime() - InstanceController.CasualLastPlayedTimeSec > Day)
                (InstanceController.CasualMatchesCount, InstanceController.CasualLastPlayedTimeSec) = (0, ServerTime() / Day * Day);
            return InstanceController.CasualMatchesCount;
        }
    }

    public static int FreeForAll
    {
        get
        {
            if (ServerTime() - InstanceController.FFALastPlayedTimeSec > Day)
                (InstanceController.FFAMatchesCount, InstanceController.FFALastPlayedTimeSec) = (0, ServerTime() / Day * Day);
            return InstanceController.FFAMatchesCount;
        }
    }
}
