using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Match;
using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>A battle from the countdown to the pay.</summary>
public sealed class BattleMap : MatchMap
{
    private readonly uint? m_eventId;
    private const float ChoosingSeconds = 10;

    private int m_chosen;
    private ArenaResult? m_result;

    /// <summary>How the battle ended, as it waits to be told at home until the player has read it here.</summary>
    private byte[]? m_unread;
    private ReplayRecording? m_film;

    /// <summary>For the player, who has left and came back to watch.</summary>
    private ReplayRecording? m_rest;

    public BattleMap(Session session, MapRow row, ArenaRules rules, uint? eventId = null, MatchParticipants.Sides? sides = null) : base(session, row)
    {
        m_eventId = eventId;
        StartedAt = session.Server.Clock.GetUtcNow();
        Tag = NewTag(session.Random);
        LogId = ++session.Account.Get<BattleLogState>().LastId;
        var profile = session.Account.Get<ProfileState>();
        var fitting = PlayerFitting.OfActiveShip(session);
        var level = CaptainCurve.CaptainLevel(profile.Xp);
        m_chosen = session.Get<PlayerInventory>().State.ActiveShip;
        Match = new Match(File, Simulation, rules, new MatchTables(session.Server.GetTableText("effects")), session.Random.Next(), LastFrame) { Listener = this };
        uint? infamy = rules.match_type == Data.MatchType.Type.RANKED ? profile.Infamy ?? 0 : null;
        var mate = Match.IsFreeForAll ? null : session.Get<Fleets>().Mate;
        if (sides == null && mate != null && MatchParticipants.RandomSide(Match) is var side)
            sides = new MatchParticipants.Sides(side, [(mate, side)]);
        MatchParticipants.Fill(Match, session.Server.World, team => Player = new Fighter(profile.UserId, team, profile.Name, (int)level, fitting)
        {
            Country = profile.Country,
            Badge = profile.Badge,
            Tag = profile.Tag,
            Infamy = infamy ?? profile.Infamy,
            HasPremium = profile.PremiumUntil > StartedAt,
            Guild = session.Server.World.Guilds.PlayersGuild,
        }, (int)level, fitting.Level, (int)(profile.CasualMatches + profile.RankedMatches + profile.FreeForAllMatches), session.Account.Get<SurveyState>().OpponentStrength, infamy, sides,
            session.Account.Get<AchievementState>().Defeats);
        if (mate != null && Match.Fighters.FirstOrDefault(fighter => fighter.Id == mate.Id && fighter.Team == Player.Team) is { } beside)
            beside.FleetId = Player.FleetId = 1;
        Match.CaptainReturned += OnReturned;
        Match.Finished += Pay;
        Match.Starting += LaunchChosen;
        Match.Sinking += OnSinking;
        foreach (var fighter in Match.Fighters)
            AddShip(fighter.Ship!);
        TakeHelm();
    }

    private void TakeHelm() => Player.Helm = GiveHelm(Session, Player.Ship!).Step;

    private void OnReturned(Fighter fighter)
    {
        foreach (var old in Ships.Where(ship => ship.ClientId == fighter.Id).ToArray())
            RemoveShip(old);
        AddShip(fighter.Ship!);
        if (fighter == Player && IsThere)
            TakeHelm();
    }

    public override LoadMap MakeLoadMap(Session session) => Match.MakeLoadMap(MapId, session.Account.Get<ProfileState>().UserId, m_eventId);

    public override void Enter(Session session)
    {
        Step();
        if (m_eventId is { } id)
            session.Get<Weekend>().PayTicket(id);
        session.SendSelf(session.Get<Presence>().MakeSelf(Player.Team));
        IsThere = true;
        var fighters = Match.Fighters;
        var replay = m_film = new ReplayRecording(MakeLoadMap(session), Match);
        replay.Introduce([.. fighters.Where(fighter => fighter != Player || !Match.Rules.ShipSelect())]);
        replay.Tell(Match.MakeItems(), null, null);
        // Whoever watches sees how it ended, also if the player has left by then; what it brought is the player's own affair.
        Match.Finished += () => replay.Tell(BattlePay.Tell(Match), null, null);
        // A ship that is still being chosen comes later.
        if (Match.Rules.ShipSelect())
            session.Send(MakeChoice());
        Introduce([.. fighters.Where(fighter => fighter != Player || !Match.Rules.ShipSelect())]);
        ShowEnemiesInSight();
        Match.Start(StaticData.GetConfigFloat("COMBAT_PRE_BATTLE_WAIT") + (Match.Rules.ShipSelect() ? ChoosingSeconds : 0));
        session.Send(new ShowMap());
        session.Send(Match.MakeItems());
        session.Send(new BattleTag { battle_tag = Tag });
        session.Send(new BattleTimestamp { timestamp = StartedAt.ToFileTime() });
    }

    private AvailableShips MakeChoice()
    {
        var choice = new AvailableShips { selected_index = (uint)m_chosen };
        foreach (var (index, fitting) in PlayerFitting.OfAllShips(Session))
            choice.ships.Add(new AvailableShipInfo { type_id = fitting.Ship.ID, index = (uint)index, level = (uint)fitting.Level, power_score = fitting.Power });
        return choice;
    }

    /// <summary>The ship that the player sails next, by its number.</summary>
    public void ChooseShip(int index)
    {
        if (!Match.Rules.ShipSelect() || !PlayerFitting.OfAllShips(Session).TryGetValue(index, out var fitting))
            return;
        m_chosen = index;
        Player.Next = fitting;
    }

    private void LaunchChosen()
    {
        if (!IsThere || !Match.Rules.ShipSelect())
            return;
        Match.ChangeShip(Player);
        OnReturned(Player);
        Introduce([Player]);
        m_film?.Introduce([Player]);
    }

    // The choice must be there before the ship is gone.
    private void OnSinking(Fighter fighter)
    {
        if (fighter == Player && IsThere && Match.Rules.ShipSelect())
            Session.Send(MakeChoice());
    }

    public static string NewTag(Random random) => string.Concat(Enumerable.Range(0, 8).Select(_ => "BCDFGHJKLMNPQRSTVWXZ"[random.Next(20)]));

    /// <summary>By which the battle can be named to others.</summary>
    public string Tag { get; }

    public DateTimeOffset StartedAt { get; }

    /// <summary>The battle's number in the player's log.</summary>
    public ulong LogId { get; }

    public override void Tell(object message, Fighter? only, Fighter? except)
    {
        m_film?.Tell(message, only, except);
        m_rest?.Tell(message, only, except);
        base.Tell(message, only, except);
    }

    protected override void StepFrame(uint frame)
    {
        base.StepFrame(frame);
        m_film?.Step();
        m_rest?.Step();
        // Who watches the rest hears of the last phase, and with it sees the results.
        if (Player.Bot != null && Match.Phase == Proto.ArenaState.State.POST_BATTLE)
            Server.Remove(this);
    }

    /// <summary>Shows how the battle goes on without the player.</summary>
    public ReplayMap ShowRest()
    {
        var rest = m_rest = SpectatedBattle.BeginNow(Match, MapId);
        Match.Finished += () => rest.Tell(BattlePay.Tell(Match), null, null);
        return ReplayMap.Of(Server, rest);
    }

    /// <summary>The player goes on from here. The result's page comes with the last phase: before it nobody can have read it.</summary>
    internal void ReadResult()
    {
        if (m_unread == null || Match.Phase != Proto.ArenaState.State.POST_BATTLE)
            return;
        Session.Get<BattleLog>().Forget(m_unread);
        m_unread = null;
    }

    public override void Leave(Session session)
    {
        base.Leave(session);
        Player.Helm = null;
        if (m_result != null)
            return;
        // Who has been sunk may go and still gets the result; who deserts a ship afloat gets nothing, and has lost where it counts.
        if (!Match.IsOver && !session.WasConnectionLost && (Player.IsAfloat || Match.Rules.Respawns()))
        {
            Player.HasDeserted = true;
            if (Match.Rules.match_type == Data.MatchType.Type.RANKED)
            {
                session.Get<BattleLog>().Settle(this);
                session.Account.Get<AchievementState>().Streak = 0;
            }
            return;
        }
        if (!session.Get<BattleLog>().Await(this))
            return;
        // Nobody is to blame for a lost connection.
        FightOn();
    }

    /// <summary>The battle goes on without the player, whose crew sails alone.</summary>
    internal void FightOn()
    {
        (Player.Helm, Player.Bot) = (null, new Bot(Match, Player, BotSkill.ForCaptain(Player.CaptainLevel)));
        Match.Finished -= Pay;
        Server.Add(this);
    }

    /// <summary>The connection was lost while the ship was afloat.</summary>
    internal bool IsForsaken { get; set; }

    /// <summary>Ends a battle that nobody will watch any more, and pays it.</summary>
    internal void Conclude()
    {
        if (!Match.IsOver)
            Match.Decide();
        Session.Get<BattleLog>().Settle(this);
    }

    private void Pay() => base.Tell(Settle(Session, result => m_unread = Session.Get<BattleLog>().TellAtHome(this, result)), null, null);

    /// <summary>Pays the player, once, and tells the result.</summary>
    /// <param name="session">The player's present one.</param>
    /// <param name="tell">Is told the result before quests and medals come of it.</param>
    public ArenaResult Settle(Session session, Action<ArenaResult>? tell = null)
    {
        if (m_result != null)
            return m_result;
        Session = session;
        ArenaResult result = null!;
        Session.EndBattle(Match, Player, () =>
        {
            m_result = result = BattlePay.Settle(Session, Match, Player, m_eventId);
            Session.Get<BattleLog>().Record(this, result);
            if (m_film != null && !Player.HasDeserted)
                Session.Get<Replays>().Keep(Tag, m_film);
            tell?.Invoke(result);
        });
        // What was won must outlive whatever happens next.
        Session.Account.Save();
        return result;
    }
}
