/*
 * Runs ten ships through the game's own ship simulation, without a server, and shows them from
 * several views. Show opens a calm arena, changes the camera, draws the walls and paths, then
 * opens a second arena in high waves and checks that the ships float. Open builds the world and
 * gives the sailors one simulation and one navigation mesh to share. Each Sailor then picks goals,
 * steers and steps its own state, and the Follower keeps the camera on the first ship.
 */
using System.Numerics;
using Zorth.Client.Battle.SeaEffects;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Items;
using Zorth.Engine;
using Zorth.Rules.Maps;
using Zorth.Rules.Motion;
using Zorth.Rules.Tables;

namespace Zorth.Scenes;

/// <summary>Ten ships sail an arena by themselves; their walls and ways can be shown.</summary>
public sealed class SailingLook : TestScene
{
    /// <summary>
    /// The order matters: the first five make up team 1 and the rest team 2.
    /// </summary>
    private static readonly string[] s_types = ["Shooter", "Defender", "Enforcer", "Fixer", "Guardian", "Interceptor", "Speeder", "Reaper", "Striker", "Trickster"];

    private readonly List<Sailor> m_ships = [];
    private SceneObject m_world = null!;
    private SceneObject? m_ground;
    private Camera m_camera = null!;

    /// <summary>A ship with a mind of its own.</summary>
    private sealed class Sailor : Boat
    {
        /// <summary>
        /// The fixed seed makes each run draw the same goals.
        /// </summary>
        private readonly Random m_dice = new(5);
        private PhysicsState m_state;
        /// <summary>
        /// Thirty frames at 30 a second, to match the clock of 1 that Place sets.
        /// </summary>
        private uint m_frame = 30;
        /// <summary>
        /// m_turning keeps the last rudder between decisions; m_due is the part of a simulation
        /// frame not yet run.
        /// </summary>
        private float m_turning, m_due;

        public ShipSimulation Sea = null!;
        public NavigationMesh Water = null!;
        public Vector2[] Places = [];
        public Steersman Steersman = null!;
        public ShipStats Stats;

        /// <summary>
        /// Nothing corrects this ship from outside, so both states are the same one.
        /// </summary>
        public override PhysicsState Canonical => m_state;

        public override PhysicsState Predicted => m_state;

        /// <summary>
        /// The heading is in radians here, while the map's are in degrees.
        /// </summary>
        public void Place(Vector2 at, float heading) =>
            m_state = new PhysicsState { Position = new Vector3(at.X, 0, at.Y), Orientation = heading, Time = SyncedTime.FromRemoteClock(1) };

        protected override void UpdateImpl()
        {
            // Runs the simulation at 30 frames a second whatever the picture's rate. A delta of
            // 0.05 adds 1.5 frames: one is stepped and 0.5 stays for the next update.
            for (m_due += GameTime.Delta * 30; m_due >= 1; m_due--)
            {
                var here = m_state.Position.ToPlane();
                // A new goal is drawn only when the last path is done. Places must not be empty,
                // or the index fails.
                if (!Steersman.Path.IsActive)
                {
                    var to = Places[m_dice.Next(Places.Length)];
                    Steersman.Path.CalculateNavMeshPath(m_frame, here, new PlaneVector(to.X, to.Y), Water);
                }
                Steersman.FollowPath(m_frame, m_state, Radius);
                // Without a new decision the old rudder stays; a decision without a turn puts it
                // to 0.
                if (Steersman.Steer(m_frame, m_state))
                    m_turning = Steersman.Turning ?? 0;
                // Uses the current frame number and only then counts on, so the next pass steers
                // for the frame after.
                Sea.Step(ref m_state, m_frame++, m_state.Time.PlusFrames(1), new PlayerInput(m_turning, 1), Stats, Radius);
            }
            // Carries the ship on by the unfinished part of a frame, so that she moves smoothly
            // between steps; 0.5 left over adds a sixtieth of a second of her velocity.
            Transform.Position = m_state.Position + m_state.Velocity * (m_due / 30);
            Transform.Rotation = m_state.Rotation;
        }
    }

    /// <summary>Looks over a ship's stern.</summary>
    private sealed class Follower : Behaviour
    {
        public Boat Ship = null!;
        public Vector3 From = new(0, 3.2f, -6.5f);

        protected override void OnLateUpdate()
        {
            // The offset turns with the ship and so stays astern of her. The position must be set
            // before LookAt, which aims from it.
            Transform.Position = Ship.Transform.Position + Vector3.Transform(From, Ship.Transform.Rotation);
            Transform.LookAt(Ship.Transform.Position + new Vector3(0, 0.6f, 0) + Ship.Transform.Forward * 3);
        }
    }

    internal override void Close()
    {
        // Show must have run before, as the world is not checked for null.
        m_world.Destroy();
        if (m_ground != null)
            m_ground.Active = true;
        base.Close();
    }

    protected override void Show()
    {
        // The browser's painted sea would lie before the real one.
        m_ground = Engine.Scenes.FindNamed("Ground");
        if (m_ground != null)
            m_ground.Active = false;
        Open("shark-fins");
        Then("Under way", () => { }, 6);
        // Only the offset changes; the Follower goes on aiming at the same ship.
        Then("From above", () => m_camera.Require<Follower>().From = new Vector3(0, 26, -14), 1);
        Then("Walls, ways and what comes next", ShowWalls, 0.2f);
        Then("Rough sea", () =>
        {
            // Open overwrites m_world, so the old world must be destroyed first.
            m_world.DestroyNow();
            Open("starfish", true);
            m_camera.Require<Follower>().From = new Vector3(1.2f, 1.7f, -5.5f);
        }, 5);
        Then("Afloat", () => Assert.All(m_ships, ship =>
        {
            // Measured from the water's height under the ship, not from zero, since the waves lift
            // both. She may sink 0.02 or rise 0.2.
            Assert.InRange(ship.MeshRoot!.Transform.Position.Y - SubdivisionWater.Instance!.Height(ship.Transform.Position.X, ship.Transform.Position.Z), -0.02f, 0.2f);
            Assert.True(ship.MeshRoot.Get<BoatPivots>() is { High: not null, Low: not null });
        }));
    }

    /// <param name="offshore">Where the waves are highest, not in the lee of the start.</param>
    private void Open(string name, bool offshore = false)
    {
        var map = MapFiles.Load(name)!;
        PlayedMap.MapData = new MapRow { FileName = name, Type = Data.MapType.Type.ARENA };
        // Set before the scenery is added and before WaveSpeed is read for the simulation below.
        PlayedMap.CurrentMap = new Proto.LoadMap
        {
            wave_amplitude_mul = map.Waves.Height,
            wave_scale = new Proto.Vector2 { x = map.Waves.Scale, y = map.Waves.Scale },
            wave_velocity = new Proto.Vector2 { x = map.Waves.Drift.X, y = map.Waves.Drift.Y },
        };
        m_world = new SceneObject("World");
        var scenery = Content.Load<SceneObject>("maps/sea")!.CopyDetached();
        scenery.Require<MapWorld>().Map = name;
        scenery.SetParent(m_world);
        Engine.Scenes.Add(m_world);

        // Open runs twice, and the first world's ships are gone by the second time.
        m_ships.Clear();
        // Comes after the world has been added, because it needs the water's Instance.
        var sea = new ShipSimulation(SubdivisionWater.Instance!.Field, MapSimulation.MakeCollider(map), PlayedMap.WaveSpeed);
        var water = new NavigationMesh(map.Routes);
        for (var i = 0; i < s_types.Length; i++)
        {
            var ship = new SceneObject(s_types[i]);
            var sailor = ship.AddComponent<Sailor>();
            ship.AddComponent<WaterSurfaceFollower>();
            ship.AddComponent<ShipWake>();
            sailor.InitializeBoat(new ShipRow { Mass = 1.5f });
            sailor.Player = new InstanceController.Player { Team = i < 5 ? 1u : 2u };
            (sailor.Sea, sailor.Water, sailor.Places, sailor.Steersman) = (sea, water, map.Safe, new Steersman(sea.Collider));
            // Speeds run from 1.4 to 2.57, so the ships draw apart.
            sailor.Stats = new ShipStats { Speed = 1.4f + i * 0.13f, Agility = 1, AccelerationForce = 1.4f, DecelerationForce = 0.9f, SlideFactor = 0.3f, UphillEffect = 0.5f, DownhillEffect = 0.35f };
            var start = map.Starts[i / 5]!.Value;
            // Offshore the ships form two rows of five: the eighth, i = 7, lies 5.2 across and 4
            // along from the chosen place. Otherwise each takes her own berth.
            sailor.Place(offshore ? Offshore(map) + new Vector2(i % 5 * 2.6f, i / 5 * 4) : start.SpawnPoint(i % 5), start.Heading * MathF.PI / 180);
            ship.SetParent(m_world);
            PlayedMap.ObservedTeam = 1;
            sailor.HitBox = new HitBox(Vector3.Zero, new Vector3(0.4f, 0.5f, 0.9f));
            sailor.SetMeshRoot(Content.Load<SceneObject>("ships/" + s_types[i])!.CopyDetached());
            ShipFigure.LoadWeapon("weapons/Cannon_1", sailor.MeshRoot!);
            m_ships.Add(sailor);
        }
        var camera = new SceneObject("Camera") { Tag = "MainCamera" };
        m_camera = camera.AddComponent<Camera>(c => c.Background = Colour.Parse("#2180DB"));
        // The first ship must exist by now, so the camera comes after the loop.
        camera.AddComponent<Follower>(f => f.Ship = m_ships[0]);
        camera.SetParent(m_world);
    }

    /// <summary>
    /// Picks the place with the greatest wave amplitude among the safe places, the teams' starts
    /// and the free-for-all berths, as these are spots that the map itself names for ships.
    /// </summary>
    private static Vector2 Offshore(MapFile map) =>
        map.Safe.Concat(map.Starts.Select(start => start!.Value.Place)).Concat(map.FreeForAllStarts.Select(berth => berth.Place)).MaxBy(at => map.Amplitudes.Sample(at.X, at.Y));

    /// <summary>
    /// Draws the state of this moment; the lines don't follow the ships afterwards. They are
    /// children of the world and go with it.
    /// </summary>
    private void ShowWalls()
    {
        void Line(Colour colour, params Vector3[] points)
        {
            var line = new SceneObject("Line");
            line.AddComponent<LineRenderer>(l =>
            {
                l.Points.AddRange(points);
                l.Colours.AddRange([new ColourKey(0, colour), new ColourKey(1, colour)]);
                l.StartWidth = l.EndWidth = 0.12f;
            });
            line.SetParent(m_world);
        }
        // The ships share one collider, so the first one's edges are enough. They are drawn 0.4 up
        // to show above the water.
        foreach (var edge in m_ships[0].Sea.Collider!.Data.Edges)
            Line(Colour.Parse("#FFBA30"), edge.Start.ToWorld(0.4f), edge.End.ToWorld(0.4f));
        foreach (var ship in m_ships)
        {
            // Where she will be in two seconds if she keeps her course.
            Line(Colour.Parse("#58F0E0"), ship.Transform.Position + new Vector3(0, 0.5f, 0), ship.GetState(ship.Canonical.Time + 2).Position + new Vector3(0, 0.5f, 0));
            // A path that isn't active has no next point to draw to.
            if (ship.Steersman.Path.IsActive)
                Line(Colour.White, ship.Transform.Position + new Vector3(0, 0.4f, 0), ship.Steersman.Path.Current.ToWorld(0.4f));
        }
    }
}
