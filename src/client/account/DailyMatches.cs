using Zorth.Proto;

namespace Zorth.Client.Accounts;

/// <summary>How often casual battles and free-for-alls were played today. Casual rewards shrink with it.</summary>
public static class DailyMatches
{
    private const long Day = 86400;

    public static int Casual
    {
        get
        {
            var me = Account.Current;
            (me.CasualMatchesCount, me.CasualLastPlayedTimeSec) = StartAnewAfterADay(me.CasualMatchesCount, me.CasualLastPlayedTimeSec);
            return me.CasualMatchesCount;
        }
    }

    public static int FreeForAll
    {
        get
        {
            var me = Account.Current;
            (me.FFAMatchesCount, me.FFALastPlayedTimeSec) = StartAnewAfterADay(me.FFAMatchesCount, me.FFALastPlayedTimeSec);
            return me.FFAMatchesCount;
        }
    }

    private static (int Count, long LastPlayed) StartAnewAfterADay(int count, long lastPlayed)
    {
        var now = Account.Current.ServerTime;
        return now - lastPlayed > Day ? (0, now / Day * Day) : (count, lastPlayed);
    }

    /// <summary>Tells the server that the map stands, and the counts that are known.</summary>
    public static MapReady MakeMapReady()
    {
        var (me, ready) = (Account.Current, new MapReady());
        if (me.CasualMatchesCount != -1 && me.CasualLastPlayedTimeSec != -1)
        {
            ready.casual_match_count = (uint)me.CasualMatchesCount;
            ready.casual_match_last_play_time = (uint)me.CasualLastPlayedTimeSec;
        }
        if (me.RankedMatchesCount != -1 && me.RankedLastPlayedTimeSec != -1)
        {
            ready.ranked_match_count = (uint)me.RankedMatchesCount;
            ready.ranked_match_last_play_time = (uint)me.RankedLastPlayedTimeSec;
        }
        if (me.FFAMatchesCount != -1 && me.FFALastPlayedTimeSec != -1)
        {
            ready.ffa_match_count = (uint)me.FFAMatchesCount;
            ready.ffa_match_last_play_time = (uint)me.FFALastPlayedTimeSec;
        }
        return ready;
    }
}
