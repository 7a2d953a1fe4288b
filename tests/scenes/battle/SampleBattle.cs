/*
 * Sets up a battle for test scenes by handing the client a match's messages directly, with no
 * server behind them. Show loads texts and tables, makes the connection, opens the map and puts
 * ten ships on it; then it calls Begin for a scene's own preparation and Play for its steps. The
 * other Tell methods build their messages and pass them to Tell, which needs the connection that
 * Show makes. Scenes vary the battle by overriding members such as Map, Rules and PlaceOf. Close
 * takes down what Show and the messages put up and restores the settings that Show changed.
 */
using Zorth.Client.Battle.Hud;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Meta.Results;
using Zorth.Client.Net;
using Zorth.Client.Platform;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Practice;
using Zorth.Proto;
using Zorth.Rules.Maps;
using Zorth.Rules.Match;
using Zorth.Rules.Tables;
using Phase = Zorth.Proto.ArenaState.State;

namespace Zorth.Scenes;

/// <summary>A battle of ten ships without a server: the scene says what the server would.</summary>
public abstract partial class SampleBattle : TestScene
{
    private static readonly string[] s_names = ["Marlow", "Fenwick", "Nook", "Tally", "Brisk", "Brine", "Vexa", "Hollis", "Dunlin", "Moss"];
    /// <summary>
    /// Runs parallel to s_names: place i in both lists belongs to player i + 1. OpenMap and
    /// TellShip both read the ship from here, so the team list and the boat at sea agree. An ID has
    /// to occur exactly once in the ships table, or Single throws.
    /// </summary>
    private static readonly string[] s_ships =
        ["SHIP_SHOOTER", "SHIP_DEFENDER", "SHIP_ENFORCER", "SHIP_FIXER", "SHIP_GUARDIAN", "SHIP_INTERCEPTOR", "SHIP_SPEEDER", "SHIP_REAPER", "SHIP_STRIKER", "SHIP_TRICKSTER"];

    protected const uint Own = 1;
    protected const int HitPoints = 18400;

    private SceneObject? m_ground;
    private SceneObject m_world = null!;
    private SceneObject m_line = null!;
    private RealtimeConnection m_connection = null!;
    /// <summary>
    /// What IsMultiThreaded was before Show turned it off, kept so that Close can put it back.
    /// </summary>
    private bool m_wasThreaded;

    /// <summary>
    /// An override needs a name for all ten places, since OpenMap reads Names[0] to Names[9].
    /// </summary>
    protected virtual string[] Names => s_names;

    /// <summary>Where a ship lies, seen from the own one.</summary>
    protected virtual (float Ahead, float Aside) PlaceOf(int i) => i == 0 ? (0f, 0f) : i < 5 ? (2.5f + i % 2 * 2.5f, (i - 2.5f) * 3.2f) : (11 + i % 2 * 5f, (i - 7) * 3.4f);

    protected virtual string Map => "two-mouths";

    /// <summary>
    /// Makes a new object at each read, and OpenMap reads it more than once, so an override has to
    /// give the same values every time.
    /// </summary>
    protected virtual ArenaRules Rules => new() { match_type = Data.MatchType.Type.CASUAL, respawns = true, respawn_timer = 300, kill_limit = 10, time_limit = 300 * 30, capture = false };

    protected static SceneObject Hud => CombatHUD.Instance!.Object;

    /// <summary>Whose client this is; somebody who isn't on the list only watches.</summary>
    protected virtual uint Self => Own;

    internal sealed override bool HasTexts => true;

    /// <summary>Names at sea go where their ships go, and the stick lies on the key that holds it.</summary>
    internal override string[] MeantSo => ["/Group/", "/Stick/Ring/Keys/"];

    /// <summary>What happens before the countdown.</summary>
    protected virtual void Begin() { }

    protected sealed override void Show()
    {
        Localization.Instance.Reset();
        Localization.Instance.Load("localization", Read, false);
        StaticData.Load(Read);
        // The defaults are taken from StaticData.Config, so the tables have to be loaded before
        // this.
        ZorthOptions.LoadDefaults(StaticData.Config);
        m_ground = Engine.Scenes.FindNamed("Ground");
        m_ground?.Active = false;
        m_wasThreaded = RealtimeConnection.IsMultiThreaded;
        RealtimeConnection.IsMultiThreaded = false;
        m_line = SceneObject.Create("Connection");
        m_connection = m_line.AddComponent<RealtimeConnection>();
        OpenMap();
        Tell(new ShowMap());
        for (var i = 0u; i < s_names.Length; i++)
            TellShip(i + 1, HitPoints);
        // The ten ships have been told by now, so Begin can give them weapons, and Play can count
        // on both.
        Begin();
        Play();
    }

    protected abstract void Play();

    private static string? Read(string name) => Assets.ReadBuiltIn(name) is { } bytes ? System.Text.Encoding.UTF8.GetString(bytes) : null;

    internal override void Close()
    {
        foreach (var boat in InstanceController.Instance!.Boats.Values)
            boat.Object.DestroyNow();
        foreach (var flag in Engine.Scenes.FindAll<Flag>(true))
            flag.Object.DestroyNow();
        m_world.DestroyNow();
        m_line.DestroyNow();
        Engine.Scenes.FindOne<ArenaResultsUI>()?.Object.DestroyNow();
        RealtimeConnection.IsMultiThreaded = m_wasThreaded;
        // PlayedMap is static and outlasts the scene: without this the next one would still find
        // this battle's map.
        PlayedMap.CurrentMap = null;
        PlayedMap.MapData = null;
        m_ground?.Active = true;
        base.Close();
    }

    protected void Tell(object message) => m_connection.RTC.Hear(message, m_connection.Frame);

    /// <summary>
    /// Thirty frames make a second, so 0.5 seconds from frame 100 is frame 115. A part of a frame
    /// is cut off.
    /// </summary>
    protected uint FrameIn(float seconds) => m_connection.Frame.Id + (uint)(seconds * 30);

    protected void TellPhase(Phase phase, float seconds) => Tell(new ArenaState { state = phase, end_frame_id = FrameIn(seconds) });

    /// <summary>
    /// The amount goes out as given, sign included. The default source 0 is none of the ten
    /// players, whose numbers start at 1.
    /// </summary>
    protected void TellHit(uint target, int amount, uint source = 0, bool crit = false) =>
        Tell(new HealthChange { object_id = target, amount = amount, source_player = source, crit = crit });

    /// <summary>
    /// An item that isn't in the table gives weapon 0 here, whereas TellSkills throws for one.
    /// </summary>
    protected void TellDeath(uint ship, uint killer, string item) =>
        Tell(new ShipDeath { ship_id = ship, source_player = killer, weapon_type_id = BaseItemRow.GetRow<ItemRow>(item)?.ID ?? 0 });

    private void OpenMap()
    {
        var map = MapFiles.Load(Map)!;
        // The list starts with an empty team, so that the real sides stand at index 1 and up, as
        // their numbers do.
        var info = new ArenaInfo { arena_rules = Rules, teams = { new ArenaInfo.Team() } };
        // In a free for all each ship is a side of its own, which makes ten teams of one.
        // Otherwise there are two teams of five: players 1 to 5 and players 6 to 10.
        var size = Rules.match_type == Data.MatchType.Type.FFA ? 1 : 5;
        for (var side = 0; side < s_names.Length / size; side++)
        {
            var team = new ArenaInfo.Team { score = 0 };
            for (var i = side * size; i < side * size + size; i++)
            {
                // Falls by 40 from place to place, from 900 for the first to 540 for the tenth.
                // The border below is the highest tier whose MinInfamy isn't above this, so the
                // table needs a tier that starts at 540 or lower.
                var infamy = (uint)(900 - i * 40);
                team.players.Add(new ArenaInfo.Player
                {
                    user_id = (uint)i + 1,
                    name = Names[i],
                    ship = StaticData.Ships.Data.Single(s => s.IDText == s_ships[i]).ID,
                    captain_level = (uint)(8 + i),
                    infamy = infamy,
                    border = StaticData.LeagueTiers.Where(tier => tier.MinInfamy <= infamy).MaxBy(tier => tier.MinInfamy)!.TierID,
                    badge = (uint)i / 2,
                    country = Countries.CodeOf(i % 2 == 0 ? "FI" : "BR"),
                    guild = i is 0 or 6 ? "The Long Tide" : "",
                    guild_tag = i is 0 or 6 ? "SEA" : "",
                });
            }
            info.teams.Add(team);
        }
        var load = new LoadMap
        {
            map_id = StaticData.Maps.Data.First(m => m.FileName == Map && m.Type == MapType.Type.ARENA).ID,
            self_client_id = Self,
            arena_info = info,
            wave_amplitude_mul = map.Waves.Height,
            wave_scale = new Proto.Vector2 { x = map.Waves.Scale, y = map.Waves.Scale },
            wave_velocity = new Proto.Vector2 { x = map.Waves.Drift.X, y = map.Waves.Drift.Y },
        };
        // Teams count from 1 but map.Flags from 0, hence the - 1. A side without a flag on the map
        // gets no base, and without capture the flag the loop doesn't run at all.
        for (var team = 1u; team < 3 && Rules.CaptureTheFlag(); team++)
        {
            if (map.Flags[(int)team - 1] is { } area)
                load.team_bases.Add(new Proto.TeamBase { position_x = area.Place.X, position_y = area.Place.Y, team = team, radius = area.Radius });
        }
        PlayedMap.SetCurrentMap(load);
        m_world = new SceneObject("World");
        var scenery = Content.Load<SceneObject>("maps/arena")!.CopyDetached();
        // The copy gets its map's name before the world is added to the scene, so MapWorld already
        // has it when it arrives there.
        scenery.GetInChildren<MapWorld>(true)!.Map = Map;
        scenery.SetParent(m_world);
        Engine.Scenes.Add(m_world);
    }

    /// <summary>The other side lies ahead of the own ship, the own side beside it.</summary>
    protected void TellShip(uint player, int health)
    {
        var start = MapFiles.Load(Map)!.Starts[0]!.Value;
        var heading = start.Heading * MathF.PI / 180;
        // Ahead runs along (sin, cos) on the sea and aside along (cos, -sin), which is to
        // starboard. With a heading of 0, 16 ahead and -6.8 aside give x - 6.8 and z + 16 from the
        // start.
        var (sin, cos) = MathF.SinCos(heading);
        var i = (int)player - 1;
        // With the base PlaceOf, player 1 lies on the start itself, player 2 lies 5 ahead and 4.8
        // to port, and player 6, the first of the other side, 16 ahead and 6.8 to port.
        var (ahead, aside) = PlaceOf(i);
        Tell(new ShipStatsData { id = player, hp = HitPoints, speed = 2, agility = 1, turret_angular_velocity = 3, max_turret_angular_velocity = 3 });
        var ship = StaticData.Ships.Data.Single(s => s.IDText == s_ships[i]);
        // The first five ships head roughly the same way, each turned 0.2 radians further than the
        // one before. The other five start from the opposite heading, PI, and are spread by 0.5
        // radians a place.
        Tell(new NewBoat
        {
            object_id = player,
            client_id = player,
            boat_item = ship.ID,
            position = new Proto.Vector3 { x = start.Place.X + sin * ahead + cos * aside, z = start.Place.Y + cos * ahead - sin * aside },
            direction = heading + (i < 5 ? 0.2f * i : MathF.PI + 0.5f * i),
            health = health,
            weapon_item_id = BaseItemRow.GetRow<ItemRow>("DECK_GUN_R1_E1")!.ID,
        });
        Tell(new VisibilityGained { ship_id = player });
    }

    /// <summary>The own ship's weapons, by the items that bring them.</summary>
    protected void TellSkills(params string[] items) => TellSkills(Own, items);

    protected void TellSkills(uint player, params string[] items)
    {
        // The order of the items becomes the skills' index, so the first item is weapon 0. Scenes
        // rely on this when they choose a weapon by its digit key or its place.
        for (var i = 0; i < items.Length; i++)
        {
            var item = BaseItemRow.GetRow<ItemRow>(items[i]) ?? throw new InvalidOperationException($"There is no item \"{items[i]}\"");
            var row = StaticData.Skills.Data.Single(s => s.ID == item.TypeID);
            var data = new SkillData
            {
                player_id = player,
                skill_id = row.SkillID!.Value,
                item_type_id = item.ID,
                index = (uint)i,
                value = 1,
                max_range = row.MaxRange ?? 0,
                projectile_speed = row.ProjectileSpeed ?? 0,
                projectile_count = row.ProjectileCount ?? 1,
                flight_time = row.FlightTime ?? 0,
                cooldown = row.Cooldown,
            };
            // Effects belong to a skill by the beginning of their ID. The dot is part of the
            // comparison, so that a skill whose ID merely begins with the same letters doesn't
            // lend its effects to this one.
            foreach (var effect in StaticData.Effects.Data.Where(e => e.EffectID.StartsWith(row.ID + ".", StringComparison.Ordinal)))
                data.effects.Add(new SkillEffect { effect_id = effect.ID!.Value, value = 1 });
            Tell(data);
        }
    }
}
