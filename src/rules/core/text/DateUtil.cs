using Zorth.Engine;

namespace Zorth;

public static class DateUtil
{
    public static readonly DateTime UnixTimeEpoch = DateTime.UnixEpoch;

    /// <summary>The start of day 0 for <see cref="LocalDay"/>: these days change at four in the morning, not at midnight.</summary>
    public static readonly DateTime LocalTimeEpoch = new(1970, 1, 1, 4, 0, 0, DateTimeKind.Unspecified);

    public static long UnixTime() => GameTime.UtcNow.ToUnixTimeSeconds();

    public static DateTime UnixTimeToDateTime(long unixTime) => UnixTimeEpoch.AddSeconds(unixTime);

    public static DateTime UnixTimeToDateTime(ulong unixTime) => UnixTimeEpoch.AddSeconds(unixTime);

    /// <summary>The number of the present day on the player's clock, for what happens once a day.</summary>
    public static int LocalDay() => (int)(GameTime.LocalNow.DateTime - LocalTimeEpoch).TotalDays;
}
