using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>Answers requests for the leaderboards of captains and guilds. The player is among the captains.</summary>
public sealed class Leaderboards : Feature
{
    protected internal override void Start() => On<OpenLeaderboard>(Open);

    private void Open(OpenLeaderboard message)
    {
        if (!Enum.IsDefined(message.type))
            return;
        var me = Account.Get<ProfileState>();
        var entries = message.type switch
        {
            Leaderboard.Type.GLOBAL_INFAMY => World.Captains.Select(ToEntry).Append(MakePlayerEntry()),
            Leaderboard.Type.LOCAL_INFAMY => World.Captains.Where(captain => captain.Country == me.Country).Select(ToEntry).Append(MakePlayerEntry()),
            Leaderboard.Type.FRIEND_INFAMY => World.Captains.Where(captain => Get<Friends>().IsFriend(captain.Id)).Select(ToEntry).Append(MakePlayerEntry()),
            Leaderboard.Type.GLOBAL_GUILD => World.Guilds.All.Select(guild => guild.ToLeaderboardEntry(rank: 0)),
            Leaderboard.Type.SEASONAL_INFAMY => MakeSeasonEntries(message),
            // The client needs an answer to any other type too.
            _ => [MakePlayerEntry()],
        };
        var board = new Leaderboard { type = message.type };
        if (message.season_idSpecified)
            board.season_id = message.season_id;
        if (message.league_idSpecified)
            board.league_id = message.league_id;
        // The player comes first among captains with the same points.
        board.entries.AddRange(entries.OrderByDescending(entry => entry.points).ThenByDescending(entry => entry.id == me.UserId));
        for (var i = 0; i < board.entries.Count; i++)
            board.entries[i].rank = (uint)i + 1;
        Send(board);
    }

    /// <summary>Returns the entries of a season's league; those of a past season as they were at its end.</summary>
    private IEnumerable<Leaderboard.Entry> MakeSeasonEntries(OpenLeaderboard message)
    {
        if (GameDates.FindSeason((int)Math.Min(message.season_id, int.MaxValue)) is not { } season)
            return [];
        var time = season.End < UtcNow ? season.End : UtcNow;
        var entries = World.SeasonRanking(season, message.league_id, time).Select(captain =>
        {
            var entry = ToEntry(captain);
            entry.points = captain.InfamyAt(time);
            return entry;
        });
        var state = Account.Get<SeasonState>();
        if (state.Season != season.Number || Leagues.LeagueOfTier(state.Tier) != message.league_id)
            return entries;
        var playerEntry = MakePlayerEntry();
        playerEntry.points = state.FinalInfamy ?? playerEntry.points;
        return entries.Append(playerEntry);
    }

    /// <summary>Makes a captain's entry. All entries get their rank later.</summary>
    private static Leaderboard.Entry ToEntry(WorldCaptain captain) => captain.ToLeaderboardEntry(rank: 0);

    private Leaderboard.Entry MakePlayerEntry()
    {
        var me = Account.Get<ProfileState>();
        var entry = new Leaderboard.Entry { id = me.UserId, name = me.Name, points = me.Infamy ?? 0, country = me.Country, captain_level = CaptainCurve.CaptainLevel(me.Xp), badge = me.Badge };
        if (World.Guilds.PlayersGuild is { } guild)
            (entry.guild_id, entry.guild_name, entry.guild_tag) = (guild.Address, guild.Name, guild.Tag);
        return entry;
    }
}
