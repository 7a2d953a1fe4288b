using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Match;
using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>The map of a player's battle: fills the match with captains, connects the client to it, and pays and records the result.</summary>
public sealed class BattleMap : MatchMap
{
    /// <summary>Seconds that the countdown is longer if players choose their ships during it.</summary>
    private const float ChoosingSeconds = 10;

    private readonly uint? m_eventId;

    /// <summary>The index of the chosen ship among the player's.</summary>
    private int m_chosenShip;

    /// <summary>The result; null until the player was paid.</summary>
    private ArenaResult? m_result;

    /// <summary>The result as it is stored for the next visit to the harbour; null once the player has seen it here.</summary>
    private byte[]? m_resultNews;
    private ReplayRecording? m_recording;

    /// <summary>The recording that is shown to a player who has left the battle and now watches the rest; else null.</summary>
    private ReplayRecording? m_restRecording;

    public BattleMap(Session session, MapRow row, ArenaRules rules, uint? eventId = null, MatchParticipants.Sides? sides = null) : base(session, row)
    {
        m_eventId = eventId;
        Tag = NewTag(session.Random);
        LogId = ++session.Account.Get<BattleLogState>().LastId;
        var profile = session.Account.Get<ProfileState>();
        var fitting = PlayerFitting.OfActiveShip(session);
        var level = CaptainCurve.CaptainLevel(profile.Xp);
        m_chosenShip = session.Get<PlayerInventory>().State.ActiveShip;
        Match = new Match(File, Simulation, rules, new MatchTables(session.Server.GetTableText("effects")), session.Random.Next(), LastFrame)
        {
            Listener = this,
            StartedAt = session.Server.Clock.GetUtcNow(),
        };
        uint? infamy = rules.match_type == Data.MatchType.Type.RANKED ? profile.Infamy ?? 0 : null;
        var mate = Match.IsFreeForAll ? null : session.Get<Fleets>().Mate;
        if (sides == null && mate != null && MatchParticipants.RandomSide(Match) is var side)
            sides = new MatchParticipants.Sides(side, [(mate, side)]);
        var strength = new MatchParticipants.PlayerStrength
        {
            CaptainLevel = (int)level,
            ShipLevel = fitting.Level,
            Battles = (int)(profile.CasualMatches + profile.RankedMatches + profile.FreeForAllMatches),
            Defeats = session.Account.Get<AchievementState>().Defeats,
            Infamy = infamy,
            ExtraSkill = session.Account.Get<SurveyState>().OpponentStrength,
        };
        MatchParticipants.Fill(Match, session.Server.World, strength, team => Player = new Fighter(profile.UserId, team, profile.Name, (int)level, fitting)
        {
            Country = profile.Country,
            Badge = profile.Badge,
            Tag = profile.Tag,
            Infamy = infamy ?? profile.Infamy,
            HasPremium = profile.PremiumUntil > StartedAt,
            Guild = session.Server.World.Guilds.PlayersGuild,
        }, sides);
        if (mate != null && Match.Fighters.FirstOrDefault(fighter => fighter.Id == mate.Id && fighter.Team == Player.Team) is { } mateFighter)
            mateFighter.FleetId = Player.FleetId = 1;
        Match.CaptainReturned += OnCaptainReturned;
        Match.Finished += OnFinished;
        Match.Starting += LaunchChosenShip;
        Match.Sinking += OnSinking;
        foreach (var fighter in Match.Fighters)
            AddShip(fighter.Ship!);
        AddPlayerHelm();
        NoteBattle(StartedAt.AddSeconds(rules.time_limit / Frames.PerSecond));
    }

    /// <summary>Notes on the other captains until when they fight here, so that they count as online meanwhile and for a while after.</summary>
    private void NoteBattle(DateTimeOffset end)
    {
        foreach (var fighter in Match.Fighters)
            Server.World.Find(fighter.Id)?.NoteBattleWithPlayer(StartedAt, end);
        Server.World.ResetOnline();
    }

    /// <summary>Lets the client's messages move the player's present ship.</summary>
    private void AddPlayerHelm() => Player.StepHelm = AddHelm(Session, Player.Ship!).Step;

    /// <summary>Replaces a captain's old ship on the map by the present one.</summary>
    private void OnCaptainReturned(Fighter fighter)
    {
        foreach (var old in Ships.Where(ship => ship.ClientId == fighter.Id).ToArray())
            RemoveShip(old);
        AddShip(fighter.Ship!);
        if (fighter == Player && IsClientReady)
            AddPlayerHelm();
    }

    public override LoadMap MakeLoadMap(Session session) => Match.MakeLoadMap(MapId, session.Account.Get<ProfileState>().UserId, m_eventId);

    public override void Enter(Session session)
    {
        Step();
        if (m_eventId is { } id)
            session.Get<Weekend>().PayTicket(id);
        session.SendSelf(session.Get<Presence>().MakeSelf(Player.Team));
        IsClientReady = true;
        var fighters = Match.Fighters;
        var replay = m_recording = new ReplayRecording(MakeLoadMap(session), Match);
        replay.AddShips([.. fighters.Where(fighter => fighter != Player || !Match.Rules.ShipSelect())]);
        replay.OnMessage(Match.MakeItems(), null, null);
        // Spectators see the result too, even if the player has left by then, but not what the player was paid.
        Match.Finished += () => replay.OnMessage(BattlePay.MakeResult(Match), null, null);
        // If the player is still choosing a ship, it is sent once the battle begins.
        if (Match.Rules.ShipSelect())
            session.Send(MakeAvailableShips());
        SendShips([.. fighters.Where(fighter => fighter != Player || !Match.Rules.ShipSelect())]);
        SendVisibleEnemies();
        Match.Start(StaticData.GetConfigFloat("COMBAT_PRE_BATTLE_WAIT") + (Match.Rules.ShipSelect() ? ChoosingSeconds : 0));
        session.Send(new ShowMap());
        session.Send(Match.MakeItems());
        session.Send(new BattleTag { battle_tag = Tag });
        session.Send(new BattleTimestamp { timestamp = StartedAt.ToFileTime() });
    }

    private AvailableShips MakeAvailableShips()
    {
        var choice = new AvailableShips { selected_index = (uint)m_chosenShip };
        foreach (var (index, fitting) in PlayerFitting.OfArmedShips(Session))
            choice.ships.Add(new AvailableShipInfo { type_id = fitting.Ship.ID, index = (uint)index, level = (uint)fitting.Level, power_score = fitting.PowerScore });
        return choice;
    }

    /// <summary>Chooses the ship that the player sails next.</summary>
    /// <param name="index">Its index among the player's ships.</param>
    public void ChooseShip(int index)
    {
        if (!Match.Rules.ShipSelect() || !PlayerFitting.OfArmedShips(Session).TryGetValue(index, out var fitting))
            return;
        m_chosenShip = index;
        Player.NextFitting = fitting;
    }

    /// <summary>Gives the player the chosen ship as the battle begins, and sends it to the client.</summary>
    private void LaunchChosenShip()
    {
        if (!IsClientReady || !Match.Rules.ShipSelect())
            return;
        Match.ChangeShip(Player);
        OnCaptainReturned(Player);
        SendShips([Player]);
        m_recording?.AddShips([Player]);
    }

    // The client needs the list of ships before the present one has sunk.
    private void OnSinking(Fighter fighter)
    {
        if (fighter == Player && IsClientReady && Match.Rules.ShipSelect())
            Session.Send(MakeAvailableShips());
    }

    /// <summary>Makes a random tag for a battle.</summary>
    public static string NewTag(Random random) => string.Concat(Enumerable.Range(0, 8).Select(_ => "BCDFGHJKLMNPQRSTVWXZ"[random.Next(20)]));

    /// <summary>The letters that identify the battle in links and to other players.</summary>
    public string Tag { get; }

    public DateTimeOffset StartedAt => Match.StartedAt!.Value;

    /// <summary>The battle's id in the player's log.</summary>
    public ulong LogId { get; }

    public override void OnMessage(object message, Fighter? only, Fighter? except)
    {
        m_recording?.OnMessage(message, only, except);
        m_restRecording?.OnMessage(message, only, except);
        base.OnMessage(message, only, except);
    }

    protected override void StepFrame(uint frame)
    {
        base.StepFrame(frame);
        m_recording?.Step();
        m_restRecording?.Step();
        // Only in this phase does a player who watches the rest get the results, so the battle must run until then.
        if (Player.Bot != null && Match.Phase == Proto.ArenaState.State.POST_BATTLE)
            Server.Remove(this);
    }

    /// <summary>Makes a map on which the player watches how the battle goes on without them.</summary>
    public ReplayMap WatchRest()
    {
        var rest = m_restRecording = SpectatedBattles.RecordFromNow(Match, MapId);
        Match.Finished += () => rest.OnMessage(BattlePay.MakeResult(Match), null, null);
        return ReplayMap.Create(Server, rest);
    }

    /// <summary>Removes the stored result if the player has seen the results here, which the last phase shows.</summary>
    internal void MarkResultRead()
    {
        if (m_resultNews == null || Match.Phase != Proto.ArenaState.State.POST_BATTLE)
            return;
        Session.Get<BattleLog>().RemoveNews(m_resultNews);
        m_resultNews = null;
    }

    public override void Leave(Session session)
    {
        base.Leave(session);
        Player.StepHelm = null;
        if (m_result != null)
            return;
        // A player who was sunk may leave and is paid all the same. One who leaves while still able to fight gets nothing, and a ranked battle counts as lost.
        if (!Match.IsOver && !session.WasConnectionLost && (Player.IsAfloat || Match.Rules.Respawns()))
        {
            Player.HasDeserted = true;
            if (Match.Rules.match_type == Data.MatchType.Type.RANKED)
            {
                Pay(session);
                session.Account.Get<AchievementState>().Streak = 0;
            }
            return;
        }
        if (!session.Get<BattleLog>().TryContinueWithoutPlayer(this))
            return;
        // A sunk player, or one whose connection was lost, is paid when the battle is over.
        ContinueWithBot();
    }

    /// <summary>Gives the player's ship to a bot, and lets the battle go on without the player.</summary>
    internal void ContinueWithBot()
    {
        (Player.StepHelm, Player.Bot) = (null, new Bot(Match, Player, BotSkill.ForCaptain(Player.CaptainLevel)));
        Server.Add(this);
    }

    /// <summary>True if the connection was lost while the player's ship was afloat.</summary>
    internal bool WasDisconnected { get; set; }

    // If the player has left, the battle is paid later, when they are in the harbour.
    private void OnFinished()
    {
        NoteBattle(Server.Clock.GetUtcNow());
        if (IsClientReady)
            Pay(Session);
    }

    /// <summary>Ends the battle at once if it isn't over, and pays the player, whose session has ended.</summary>
    internal void EndAndPay()
    {
        if (!Match.IsOver)
            Match.EndNow();
        Pay(Session);
        // The session saved its replays before this one was added.
        Session.Get<Replays>().End();
    }

    /// <summary>
    /// Pays the player, once, adds the battle to the log, and tells the result: here, in the harbour, or at the next visit there. Every battle is paid
    /// by this method: when it is over and the player is still in it; when the player comes to the harbour, or is there, after a battle that went on
    /// without them; when they desert a ranked one; and when the server stops.
    /// </summary>
    /// <param name="session">The player's present session, which may be another than the one in which the battle began.</param>
    internal void Pay(Session session)
    {
        Server.UnwatchedBattles.Remove(this);
        if (m_result != null)
            return;
        Session = session;
        session.EndBattle(Match, Player, () =>
        {
            m_result = BattlePay.Pay(session, Match, Player, m_eventId);
            session.Get<BattleLog>().Record(this, m_result);
            if (m_recording != null && !Player.HasDeserted)
                session.Get<Replays>().Add(Tag, m_recording);
            // Before the messages of quests and achievements that the result changes.
            m_resultNews = session.Get<BattleLog>().AddNews(this, m_result);
        });
        // The next battle may begin without a visit to the harbour, which sends them otherwise.
        session.Get<Wallet>().Refresh();
        // Saved at once, so that a crash can't lose the reward.
        session.Account.Save();
        base.OnMessage(m_result!, null, null);
    }
}
