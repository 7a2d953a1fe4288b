using Zorth.Proto;

namespace Zorth.Client.Accounts;

/// <summary>How many casual battles and free-for-alls the player has had today. The rewards of casual battles shrink with their number.</summary>
public static class DailyMatches
{
    private const long Day = 86400;

    public static int Casual
    {
        get
        {
            var me = Account.Current;
            (me.CasualMatchesCount, me.CasualLastPlayedTimeSec) = ResetAfterADay(me.CasualMatchesCount, me.CasualLastPlayedTimeSec);
            return me.CasualMatchesCount;
        }
    }

    public static int FreeForAll
    {
        get
        {
            var me = Account.Current;
            (me.FFAMatchesCount, me.FFALastPlayedTimeSec) = ResetAfterADay(me.FFAMatchesCount, me.FFALastPlayedTimeSec);
            return me.FFAMatchesCount;
        }
    }

    private static (int Count, long LastPlayed) ResetAfterADay(int count, long lastPlayed)
    {
        var now = Account.Current.ServerTime;
        return now - lastPlayed > Day ? (0, now / Day * Day) : (count, lastPlayed);
    }

    /// <summary>Makes the message which tells the server that the map is loaded. It also has the numbers of matches, as far as they are known.</summary>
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
