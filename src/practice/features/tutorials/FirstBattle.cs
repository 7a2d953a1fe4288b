using Zorth.Data;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Items;
using Zorth.Rules.Net;
using Zorth.Rules.Tables;
using Zorth.Rules.Walls;

namespace Zorth.Practice;

/// <summary>
/// The map of the first battle, in which a new player learns to sail and fight. The client runs a script that commands all ships but the player's.
/// There is no countdown, no time limit and no score.
/// </summary>
public sealed class FirstBattle : MatchMap
{
    /// <param name="Node">The map's node at which the ship starts.</param>
    /// <param name="Name">Text id of the captain's name.</param>
    /// <param name="Health">The ship's full health.</param>
    /// <param name="MinHealth">No hit takes the ship's health below this.</param>
    private sealed record ShipSetup(string Node, string Name, uint Team, string Ship, int Health, string[] Items, int MinHealth = 0);

    /// <summary>The client takes captains with this user id or a higher one for bots.</summary>
    private const uint FirstBotId = 0xFFFF8000;

    /// <summary>Lowest health of the player and Mara. The script stops the raiders in time, but shells that are still flying must not sink them.</summary>
    private const int SparedHealth = 200;

    private static readonly ShipSetup s_player = new("Own", "", 1, "SHIP_SHOOTER", 2400, ["DECK_GUN_R1_E1", "PATCH_KIT_R1_E1"], SparedHealth);

    private static readonly ShipSetup[] s_others =
    [
        new("Mara", "TUTORIAL_MARA", 1, "SHIP_SPEEDER", 3800, ["SWIVEL_GUN_R1_E1"], SparedHealth),
        new("Powder", "TUTORIAL_POWDER_SHIP", 2, "SHIP_DEFENDER", 560, ["SWIVEL_GUN_R1_E1"]),
        new("RaiderOne", "TUTORIAL_RAIDER", 2, "SHIP_STRIKER", 480, ["SWIVEL_GUN_R1_E1"]),
        new("RaiderTwo", "TUTORIAL_RAIDER", 2, "SHIP_STRIKER", 480, ["SWIVEL_GUN_R1_E1"]),
        new("RaiderThree", "TUTORIAL_RAIDER", 2, "SHIP_STRIKER", 480, ["SWIVEL_GUN_R1_E1"]),
    ];

    private readonly Dictionary<uint, CommandedHelm> m_helms = [];

    public FirstBattle(Session session) : base(session, StaticData.Maps.Data.First(map => map.Type == MapType.Type.TUTORIAL))
    {
        var rules = new ArenaRules { match_type = Data.MatchType.Type.CASUAL, respawns = false, capture = false, time_limit = 86400 * Frames.PerSecond };
        Match = new Match(File, Simulation, rules, new MatchTables(session.Server.GetTableText("effects")), session.Random.Next(), LastFrame)
        {
            Listener = this,
            StartedAt = session.Server.Clock.GetUtcNow(),
        };
        Player = Match.Add(MakeFighter(s_player, session.Account.Get<ProfileState>().UserId));
        for (var i = 0u; i < s_others.Length; i++)
        {
            var fighter = Match.Add(MakeFighter(s_others[i], FirstBotId + i));
            var helm = m_helms[fighter.Id] = new CommandedHelm(Match, fighter);
            helm.Arrived += () => session.Send(new BotReachedTarget { user_id = fighter.Id });
            fighter.StepHelm = helm.Step;
        }
        foreach (var fighter in Match.Fighters)
            AddShip(fighter.Ship!);
        Player.StepHelm = AddHelm(session, Player.Ship!).Step;
    }

    private Fighter MakeFighter(ShipSetup setup, uint id)
    {
        var node = File.Nodes.First(node => node.Name == setup.Node);
        var items = setup.Items.Select((item, slot) => InventoryItem.AtLevel(BaseItemRow.GetRow<ItemRow>(item)!, 1, slot));
        return new Fighter(id, setup.Team, setup.Name, 1, new Fitting(BaseItemRow.GetRow<ShipRow>(setup.Ship)!, 1, [.. items]))
        {
            SpawnPoint = new MapSpawnPoint(new System.Numerics.Vector2(node.Place.X, node.Place.Z), node.Heading),
            FixedMaxHealth = setup.Health,
            MinHealth = setup.MinHealth,
        };
    }

    public override void Enter(Session session)
    {
        Step();
        session.SendSelf(session.Get<Presence>().MakeSelf(Player.Team));
        session.Get<Naming>().SuggestName();
        IsClientReady = true;
        foreach (var other in Match.Fighters.Where(fighter => fighter != Player))
            session.Send(new Join { client_id = other.Id, username = other.Name, team = other.Team });
        SendShips(Match.Fighters);
        SendVisibleEnemies();
        Match.Start(0);
        session.Send(new ShowMap());
    }

    /// <summary>Sends the client all messages but the battle's phases, which the first battle hasn't got there.</summary>
    public override void OnMessage(object message, Fighter? only, Fighter? except)
    {
        if (message is not ArenaState)
            base.OnMessage(message, only, except);
    }

    /// <summary>Returns a bot's helm; null if there is no such bot, or its ship has sunk.</summary>
    private CommandedHelm? HelmOf(uint id) => Match.Fighters.Any(fighter => fighter.Id == id && fighter.IsAfloat) ? m_helms.GetValueOrDefault(id) : null;

    public void MoveBot(uint id, PlaneVector target)
    {
        if (ShipCollider.Validate(target))
            HelmOf(id)?.GoTo(target);
    }

    public void PauseBot(uint id, bool isPaused) => HelmOf(id)?.SetPaused(isPaused);

    public void FireBot(CommandBotFire order)
    {
        if (!m_helms.ContainsKey(order.user_id) || Match.Fighters.First(f => f.Id == order.user_id) is not { } fighter
            || fighter.Skills.ElementAtOrDefault((int)order.skill_index) is not { } skill || !Match.CanFire(fighter, skill)
            || Combat.Check(Match, new Activation(fighter, skill, Match.Frame, order.position?.ToEngine() ?? default, order.velocity?.ToEngine() ?? default)) is not { } use)
            return;
        Match.Activate(use);
    }

    public override void Leave(Session session)
    {
        base.Leave(session);
        session.Get<BattleTutorials>().OnFirstBattleLeft(this);
    }
}
