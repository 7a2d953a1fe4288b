/*
 * Builds a small battle without a server and fires the skills of the static data in it. Play sets
 * a local clock, lets OpenSea make map, players and two boats, then adds four steps for each skill
 * and at last sinks the target. Take builds the skill data from the tables and hands the same
 * Skill to SkillController and Aiming, so that the fire step finds it active. The boats and
 * scenery hang below m_world, which Close destroys.
 */
using Zorth.Client.Battle.Combat;
using Zorth.Client.Battle.SeaEffects;
using Zorth.Client.Battle.Sim;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Maps;
using Zorth.Rules.Tables;
using Vector3 = System.Numerics.Vector3;

namespace Zorth.Scenes;

/// <summary>The own ship fires every weapon at a ship that sails by.</summary>
public sealed class WeaponsLook : GameScene
{
    /// <summary>Time without a connection.</summary>
    private sealed class Clock : IConnectionClock
    {
        /// <summary>
        /// Game seconds as microseconds: 1.5 seconds give 1500000. Local, remote and instance time
        /// are the same here, so the conversions below return what they get.
        /// </summary>
        public long ConnectionLocalClock => (long)(GameTime.Time * 1e6);

        public long FrameFixedConnectionLocalClock => ConnectionLocalClock;

        public long LocalToRemote(long localClock) => localClock;

        public long ConnectionClockToInstanceClock(long remoteClock) => remoteClock;

        /// <summary>
        /// Thirty frames make a second: frame 30 lies at 1000000 microseconds. Multiplying first,
        /// in long, keeps the fraction until the end, so frame 1 lies at 33333.
        /// </summary>
        public Frame MakeFrame(uint frame) => new(frame, SyncedTime.FromRemoteClock(frame * 1_000_000L / 30));
    }

    /// <summary>Sails to and fro.</summary>
    private sealed class Target : Boat
    {
        private PhysicsState m_state;

        public Vector3 Middle;

        /// <summary>
        /// No server corrects this boat, so the canonical and the predicted state are one.
        /// </summary>
        public override PhysicsState Canonical => m_state;

        public override PhysicsState Predicted => m_state;

        protected override void UpdateImpl()
        {
            var turn = (float)GameTime.Time * 0.35f;
            var (sin, cos) = MathF.SinCos(turn);
            // A circle of radius 4 around Middle at 0.35 radians a second, about 18 seconds a
            // round. The velocity is the position's derivative, 4 * 0.35 = 1.4, and the quarter
            // turn added to the orientation points the bow along it; change one of these and the
            // others must follow.
            m_state = new PhysicsState
            {
                Position = Middle + new Vector3(sin, 0, cos) * 4,
                Velocity = new Vector3(cos, 0, -sin) * 1.4f,
                Orientation = turn + MathF.PI / 2,
                AngularVelocity = 0.35f,
                Time = SyncedTime.FrameFixedNow,
            };
            Transform.Position = m_state.Position;
            Transform.Rotation = m_state.Rotation;
        }
    }

    private SceneObject m_world = null!;
    private SceneObject? m_ground;
    private PlayerBoat m_own = null!;
    private Target m_target = null!;

    internal override void Close()
    {
        // The world goes at once, while the clock is still set, so that nothing in it is left to
        // ask for the time afterwards.
        m_world.DestroyNow();
        SyncedTime.Connection = null;
        if (m_ground != null)
            m_ground.Active = true;
        base.Close();
    }

    protected override void Play()
    {
        // Must come before the boats, because Target reads SyncedTime whenever it updates.
        SyncedTime.Connection = new Clock();
        // Only the browser and the pictures have a ground; in the tests this is null and nothing
        // is switched off.
        m_ground = Engine.Scenes.FindNamed("Ground");
        m_ground?.Active = false;
        OpenSea();
        // Four steps for each skill: take, fire, in flight, there. They last 2.2 seconds together,
        // or 3.4 for a high arc, whose shot is given longer to come down.
        foreach (var row in StaticData.Skills.Data)
        {
            Then(row.ID, () => Take(row), 1.2f);
            Then("fire", () => Assert.True(Aiming.Instance!.Fire(SkillController.ActiveSkill(m_own)!), row.ID + " doesn't fire"), 0.06f);
            // Steps that do nothing let time pass and give a moment at which pictures are taken
            // and texts are read.
            Then("in flight", () => { }, 0.24f);
            Then("there", () => { }, row.Aiming == SkillAiming.Type.HIGH_ARC ? 1.9f : 0.7f);
        }
        Then("Sunk", () => m_target.Kill(true, m_target.Transform.Position, 0), 0.4f);
        Then("Going down", () => { }, 1);
        Then("Its smoke is seen from afar", () => Assert.NotNull(Engine.Scenes.FindOne<SmokePillar>()), 5);
        Then("and drifts", () => Assert.NotEqual(0, Engine.Scenes.FindOne<SmokePillar>()!.Get<MeshRenderer>()!.Material.GetVector("_MainTex_ST").W), 0);
    }

    private void OpenSea()
    {
        const string name = "two-mouths";
        var map = MapFiles.Load(name)!;
        // The empty team in front gives Anna's side index 1 and Ben's index 2. Their user ids, 1
        // and 2, are the numbers by which Fill looks the players up, so the map must be set before
        // the boats are filled.
        PlayedMap.SetCurrentMap(new LoadMap
        {
            map_id = StaticData.Maps.Data.First(m => m.FileName == name && m.Type == MapType.Type.ARENA).ID,
            self_client_id = 1,
            wave_amplitude_mul = map.Waves.Height,
            wave_scale = new Proto.Vector2 { x = map.Waves.Scale, y = map.Waves.Scale },
            wave_velocity = new Proto.Vector2 { x = map.Waves.Drift.X, y = map.Waves.Drift.Y },
            arena_info = new ArenaInfo { teams = { new(), Side(1, "Anna"), Side(2, "Ben") } },
        });
        m_world = new SceneObject("World");
        var scenery = Content.Load<SceneObject>("maps/arena")!.CopyDetached();
        // The map's name is given while the scenery is still detached, before it joins the world
        // and the scene.
        scenery.GetInChildren<MapWorld>(true)!.Map = name;
        scenery.SetParent(m_world);
        m_world.AddComponent<CombatSkills>();
        Engine.Scenes.Add(m_world);
        ArenaController.Instance?.Destroy();

        var start = map.Starts[0]!.Value;
        var (sin, cos) = MathF.SinCos(start.Heading * MathF.PI / 180);
        var place = new Vector3(start.Place.X, 0, start.Place.Y);
        m_own = Add<PlayerBoat>("PlayerBoat", 1, "SHIP_SHOOTER", place, start.Heading);
        // Inactive until Fill has given it ship, player and mesh, so that it doesn't update half
        // made.
        var other = new SceneObject("Target") { Active = false };
        m_target = other.AddComponent<Target>();
        // Ten units ahead of the own ship: a heading of 90 degrees gives sin 1 and cos 0, so 10
        // along x. With its circle of 4 the target stays 6 to 14 units from the starting place.
        m_target.Middle = place + new Vector3(sin, 0, cos) * 10;
        other.AddComponent<WaterSurfaceFollower>();
        Fill(m_target, 2, "SHIP_DEFENDER");
    }

    private static ArenaInfo.Team Side(uint id, string name) => new() { players = { new ArenaInfo.Player { user_id = id, name = name } } };

    private T Add<T>(string template, uint player, string ship, Vector3 place, float heading) where T : Boat
    {
        var made = Content.Load<SceneObject>(template)!.CopyDetached();
        made.Transform.LocalPosition = place;
        made.Transform.LocalAngles = new Vector3(0, heading, 0);
        var boat = made.Require<T>();
        Fill(boat, player, ship);
        return boat;
    }

    private void Fill(Boat boat, uint player, string ship)
    {
        // Throws if the ship's id is missing or stands twice in the table.
        var row = (ShipRow)StaticData.Ships.Data.Single(s => s.IDText == ship);
        boat.InitializeBoat(row);
        boat.Player = InstanceController.Instance!.Players[player];
        (boat.Player.TurretAngularVelocity, boat.Player.HP, boat.HP) = (3, 1000, 1000);
        boat.Player.ActiveBoat = boat;
        boat.SetMeshRoot(Content.Load<SceneObject>(row.Prefab!)!.CopyDetached());
        boat.Object.SetParent(m_world);
        // Switched on only when ship, player, mesh and parent are set; listeners of OnBoatAdded
        // then get a complete boat.
        boat.Object.Active = true;
        InstanceController.OnBoatAdded.Invoke(boat);
    }

    private void Take(SkillRow row)
    {
        var item = StaticData.Items.Data.First(i => i.Type == ItemType.Type.SKILL && i.TypeID == row.ID);
        // Empty columns become 0, but the projectile count becomes 1, so that a weapon without a
        // count still has one shot.
        var data = new SkillData
        {
            player_id = 1,
            skill_id = row.SkillID!.Value,
            item_type_id = item.ID,
            index = 0,
            value = 1,
            max_range = row.MaxRange ?? 0,
            projectile_speed = row.ProjectileSpeed ?? 0,
            projectile_count = row.ProjectileCount ?? 1,
            flight_time = row.FlightTime ?? 0,
            cooldown = 0.1f,
        };
        // The dot belongs to the prefix: without it a skill whose id ends in E1 would also take
        // the effects of one ending in E10.
        foreach (var effect in StaticData.Effects.Data.Where(e => e.EffectID.StartsWith(row.ID + ".", StringComparison.Ordinal)))
            data.effects.Add(new SkillEffect { effect_id = effect.ID!.Value, value = 1 });
        var skill = new Skill(data);
        SkillController.ChangeWeapon(m_own, skill);
        Aiming.Instance!.SetSelectedSkill(skill);
    }
}
