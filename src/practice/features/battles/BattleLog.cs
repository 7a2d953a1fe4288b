using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Match;

namespace Zorth.Practice;

/// <summary>Keeps the player's last battles for the battle log, and sends the results of those that ended after the player had left them.</summary>
[HubOrder(HubStep.BattleLog)]
public sealed class BattleLog : Feature
{
    private const int MaxBattles = 50;
    private const int BattlesPerPage = 10;

    /// <summary>Set in <c>rules_flags</c> if players could choose their ships.</summary>
    private const uint ShipSelectFlag = 4;

    private BattleLogState State => Account.Get<BattleLogState>();

    protected internal override void Start()
    {
        On<GetBattleHistory>(message =>
        {
            var answer = new BattleHistory { page = message.page };
            var battles = State.Battles.Skip((int)Math.Min(message.page, MaxBattles) * BattlesPerPage).Take(BattlesPerPage);
            answer.entries.AddRange(AccountPartReader.ReadMessages<BattleHistory.Entry>(battles.Select(battle => battle.Entry)));
            Send(answer);
        });
        On<GetBattleInfo>(message =>
        {
            // Without an answer the client would wait for ever.
            var info = Infos.FirstOrDefault(info => info.battle_id == message.battle_id) ?? new BattleInfo { battle_id = message.battle_id, tag = "" };
            info.replay_available = Get<Replays>().Has(info.tag);
            Send(info);
        });
    }

    private IEnumerable<BattleInfo> Infos => AccountPartReader.ReadMessages<BattleInfo>(State.Battles.Select(battle => battle.Info));

    /// <summary>The tags of all battles in the log, the newest first.</summary>
    public IEnumerable<string> Tags => Infos.Select(info => info.tag);

    /// <summary>Finds a battle in the log by its tag, regardless of case; null if it isn't there.</summary>
    public BattleInfo? Find(string? tag) => Infos.FirstOrDefault(info => info.tag.Length > 0 && string.Equals(info.tag, tag, StringComparison.OrdinalIgnoreCase));

    /// <summary>Finds a battle's tag by its id or, if that is null, by the tag itself, regardless of case; null if it isn't in the log.</summary>
    public string? FindTag(ulong? id, string? tag) => Infos.FirstOrDefault(info => id != null ? info.battle_id == id : string.Equals(info.tag, tag, StringComparison.OrdinalIgnoreCase))?.tag;

    protected internal override void EnterHub() => SendNews();

    private void SendNews()
    {
        foreach (var news in State.News)
        {
            if (AccountPartReader.ReadMessage<BattleFinished>(news) is { } message)
                Send(message);
        }
        State.News.Clear();
    }

    /// <summary>
    /// Lets a battle that the player has left go on, and pays it when it is over. Returns false if the connection was lost while another such battle
    /// goes on: else players could break the connection to fight several battles at a time.
    /// </summary>
    public bool TryContinueWithoutPlayer(BattleMap battle)
    {
        if (Session.WasConnectionLost && battle.Player.IsAfloat)
        {
            if (UtcNow < State.CrewIsBusyUntil)
                return false;
            State.CrewIsBusyUntil = UtcNow.AddSeconds(battle.Match.Rules.time_limit / Frames.PerSecond);
            battle.WasDisconnected = true;
        }
        Server.UnwatchedBattles.Add(battle);
        return true;
    }

    protected internal override void Step()
    {
        if (!Session.IsInHarbour || Server.UnwatchedBattles.Find(battle => battle.Match.IsOver) is not { } battle)
            return;
        battle.Pay(Session);
        Get<CaptainLevels>().AddXp(0);
        // Infamy, guild, daily bonus and the number of battles may have changed since they were sent on entering the harbour.
        Session.SendSelf(Get<Presence>().MakeSelf());
        Session.RefreshSoon();
        // The player may have the log open, which lacks this battle.
        Send(new ReloadBattleHistory());
        if (battle.WasDisconnected)
            State.CrewIsBusyUntil = default;
    }

    /// <summary>Sends a result to the harbour, or stores it until the player is next there. Returns it for <see cref="RemoveNews"/>.</summary>
    internal byte[] AddNews(BattleMap battle, ArenaResult result)
    {
        var news = Serializer.ToBytes(MakeNews(battle, result));
        State.News.Add(news);
        if (Session.IsInHarbour)
            SendNews();
        return news;
    }

    /// <summary>Removes a stored result that the player has read elsewhere.</summary>
    internal void RemoveNews(byte[] news) => State.News.RemoveAll(stored => stored.AsSpan().SequenceEqual(news));

    private BattleFinished MakeNews(BattleMap battle, ArenaResult result)
    {
        var news = new BattleFinished { battle_id = battle.LogId, map_id = battle.MapId, xp = result.xp };
        news.team_scores.AddRange(ScoresToShow(battle.Match, result, battle.Player));
        if (result.teams[(int)battle.Player.Team].players.Find(p => p.user_id == battle.Player.Id) is { new_infamySpecified: true } me)
            news.infamy_delta = (int)me.new_infamy - (int)me.old_infamy;
        news.resources.AddRange(result.resources.Select(r => new Resource { type = (ResourceType.Type)r.id, amount = (uint)r.diff }));
        return news;
    }

    /// <summary>A side's score, or the ships that it has sunk where the mode has no score of its own.</summary>
    public static uint Score(ArenaResult result, int team) => result.teams[team] is { scoreSpecified: true, score: var score } ? score : (uint)result.teams[team].players.Sum(p => p.kills);

    /// <summary>
    /// Returns two scores to show, the player's side's and that of the best other. The higher one is all that shows the player who has won. So if the
    /// ships sunk don't show it, the ring's percentages are taken, and else the winner gets one more. In a free for all each captain has one, the
    /// number of those placed behind, which tells the player's place too.
    /// </summary>
    private static uint[] ScoresToShow(Match match, ArenaResult result, Fighter me)
    {
        var (playersTeam, outcome) = ((int)me.Team, match.OutcomeFor(me));
        if (match.IsFreeForAll)
        {
            var behind = (uint)(match.TeamCount - match.PlaceOf(me));
            var rivals = Enumerable.Range(0, (int)match.TeamCount).Select(score => (uint)score).Where(score => score != behind);
            return [behind, .. outcome == true ? rivals : rivals.Reverse()];
        }
        var others = Enumerable.Range(1, result.teams.Count - 1).Where(team => team != playersTeam).ToList();
        uint[] ForBothSides(Func<int, uint> score) => [score(playersTeam), others.Max(score)];
        bool ShowsOutcome(uint[] scores) => outcome == null || scores[0] != scores[1] && scores[0] > scores[1] == outcome;
        var scores = ForBothSides(team => Score(result, team));
        if (ShowsOutcome(scores))
            return scores;
        if (match.Objectives.OfType<CapturePoints>().FirstOrDefault() is { } ring
            && ForBothSides(team => (uint)(ring.Points((uint)team) * 100 / match.Rules.CaptureThreshold())) is var percentages && ShowsOutcome(percentages))
            return percentages;
        return outcome == true ? [scores[1] + 1, scores[1]] : [scores[0], scores[0] + 1];
    }

    /// <summary>Adds a battle to the log, and removes the oldest if there are too many.</summary>
    public void Record(BattleMap battle, ArenaResult result)
    {
        var match = battle.Match;
        var me = battle.Player;
        uint RewardIn(ResourceType.Type type) => result.rewards.Find(r => r.resource_id == type) is { } reward ? reward.amount + reward.bonus_amount : 0;
        var entry = new BattleHistory.Entry
        {
            battle_id = battle.LogId,
            timestamp = battle.StartedAt.ToFileTime(),
            result = match.OutcomeFor(me) switch { true => BattleHistory.Entry.Result.WIN, null => BattleHistory.Entry.Result.TIE, false => BattleHistory.Entry.Result.LOSE },
            map_id = battle.MapId,
            ship_id = me.Fitting.Ship.ID,
            ship_level = (uint)me.Fitting.Level,
            kills = (uint)me.Kills,
            victory_tokens = RewardIn(ResourceType.Type.VICTORY_TOKEN),
            sc_item = RewardIn(ResourceType.Type.SC_ITEM),
            sc_crew = RewardIn(ResourceType.Type.SC_CREW),
            hc = RewardIn(ResourceType.Type.HC),
            type = match.Rules.match_type,
            winning_team = match.IsWonBy(me),
            rules_flags = match.Rules.ship_select ? ShipSelectFlag : 0,
        };
        if (RewardIn(ResourceType.Type.EVENT_TOKEN) is > 0 and var keys)
            entry.keys = keys;
        if (match.Rules.retain_capture)
            entry.capture_points = (uint)me.CapturePoints;
        if (match.Rules.capture_the_flag)
            (entry.capture_the_flag, entry.score) = (true, (uint)me.FlagsCaptured);
        var info = MakeInfo(battle, result, entry.battle_id);
        if (info.participants.Find(p => p.user_id == me.Id) is { infamy_changeSpecified: true } participant)
            entry.infamy_change = participant.infamy_change;
        // A battle that went on without the player may end after others that began later. The log is sorted by their beginning.
        var later = State.Battles.Select(battle => AccountPartReader.ReadMessage<BattleHistory.Entry>(battle.Entry)).TakeWhile(other => !(other?.battle_id <= entry.battle_id)).ToList();
        me.LaterBattles = later.Count(other => other is { type: not Data.MatchType.Type.CUSTOM });
        State.Battles.Insert(later.Count, new BattleLogState.Battle { Entry = Serializer.ToBytes(entry), Info = Serializer.ToBytes(info) });
        if (State.Battles.Count > MaxBattles)
            State.Battles.RemoveRange(MaxBattles, State.Battles.Count - MaxBattles);
    }

    /// <summary>Returns the winning side for the details page, which has nothing else to show whether the player has won.</summary>
    private static uint WinnerFor(Match match, Fighter me) => match.OutcomeFor(me) switch
    {
        true => me.Team,
        null => 0,
        false => match.Winner != 0 && match.Winner != me.Team ? match.Winner : match.Teams().First(team => team != me.Team),
    };

    private static BattleInfo MakeInfo(BattleMap battle, ArenaResult result, ulong id)
    {
        var match = battle.Match;
        var info = new BattleInfo
        {
            battle_id = id,
            tag = battle.Tag,
            timestamp = battle.StartedAt.ToFileTime(),
            map_id = battle.MapId,
            winning_team = WinnerFor(match, battle.Player),
            type = match.Rules.match_type,
            respawns = match.Rules.respawns,
            time_limit = match.Rules.time_limit,
            capture_the_flag = match.Rules.capture_the_flag,
        };
        if (match.Rules.kill_limitSpecified)
            info.kill_limit = match.Rules.kill_limit;
        // The page shows the sides in this order.
        var teams = Enumerable.Range(1, result.teams.Count - 1);
        foreach (var team in match.IsFreeForAll ? teams.OrderBy(team => match.Fighters.Where(f => f.Team == team).Select(match.PlaceOf).DefaultIfEmpty().Min()) : teams)
        {
            if (result.teams[team] is { scoreSpecified: true } side)
            {
                var shown = new BattleInfo.Team { team = (uint)team, score = side.score };
                // The details page takes these as the sign that the ring decided.
                if (side.capture_pointsSpecified)
                    shown.capture_points = side.capture_points;
                info.teams.Add(shown);
            }
            foreach (var player in result.teams[team].players)
            {
                var fighter = match.Fighters.First(f => f.Id == player.user_id);
                var participant = new BattleInfo.Participant
                {
                    user_id = fighter.Id,
                    team = (uint)team,
                    user_name = fighter.Name,
                    geo = fighter.Country,
                    ship_id = fighter.Fitting.Ship.ID,
                    ship_level = (uint)fighter.Fitting.Level,
                    kills = player.kills,
                    damage = player.damage_done,
                    healing = player.healing_done,
                    died = player.health < 1,
                    capture_points = player.capture_points,
                    score = player.score,
                    tokens = player.tokens,
                };
                if (fighter.League is { } league)
                    participant.league_tier = league.TierID;
                if (fighter.Guild is { } guild)
                    (participant.guild_id, participant.guild_name, participant.guild_tag) = (guild.Id, guild.Name, guild.Tag);
                participant.items.AddRange(fighter.Fitting.Items.Select(item => item.TypeID).Take(8));
                if (fighter.FleetId is { } fleet)
                    participant.fleet_id = fleet;
                if (player.new_infamySpecified)
                    (participant.infamy, participant.infamy_change) = (player.old_infamy, (int)player.new_infamy - (int)player.old_infamy);
                info.participants.Add(participant);
            }
        }
        return info;
    }
}
