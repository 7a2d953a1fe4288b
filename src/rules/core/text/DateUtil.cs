using Zorth.Engine;

namespace Zorth;

public static class DateUtil
{
    public static readonly DateTime UnixTimeEpoch = DateTime.UnixEpoch;

    /// <summary>The days of once-a-day things change at four in the morning, not at midnight.</summary>
    public static readonly DateTime LocalTimeEpoch = new(1970, 1, 1, 4, 0, 0, DateTimeKind.Unspecified);

    public static long UnixTime() => GameTime.UtcNow.ToUnixTimeSeconds();

    public static DateTime UnixTimeToDateTime(long unixTime) => UnixTimeEpoch.AddSeconds(unixTime);

    public static DateTime UnixTimeToDateTime(ulong unixTime) => UnixTimeEpoch.AddSeconds(unixTime);

    public static int LocalDay() => (int)(GameTime.LocalNow.DateTime - LocalTimeEpoch).TotalDays;
}
