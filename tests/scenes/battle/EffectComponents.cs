/*
 * Tries out components on loose objects and on two ships near the own one: boats, signs, a column,
 * paddle wheels, a sector shield, a shock wave, splashes and the debug lines of a shot. An early
 * step puts the parts where the own ship is, and later steps look them up by name below that
 * object. Two coroutines move things frame by frame while the steps check them, and both run until
 * the parts are gone. Paddles and shield are attached to their ships only when their turn comes,
 * so the checks must follow in this order.
 */
using System.Xml.Linq;
using Zorth.Client.Battle.Combat;
using Zorth.Client.Battle.SeaEffects;
using Zorth.Client.Battle.Sim;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Tables;
using Projectile = Zorth.Client.Battle.Combat.Projectile;
using Ray = Zorth.Engine.Ray;
using Phase = Zorth.Proto.ArenaState.State;
using Quaternion = System.Numerics.Quaternion;
using Vector3 = System.Numerics.Vector3;

namespace Zorth.Scenes;

/// <summary>Components that effects, ships and signs may carry, at work before the own ship: some have no place in today's battles.</summary>
public sealed class EffectComponents : SampleBattle
{
    private const uint PaddleShip = 2, ShieldedShip = 3;

    private SceneObject m_parts = null!, m_blast = null!;
    private Quaternion m_before;
    private float m_turn;

    /// <summary>
    /// The first three stand close together, one on each bow of the own ship; the others wait far
    /// ahead in two rows, 22 and 26 away. Number 3 comes to (26, -10.2) and number 6 to (22, 0).
    /// </summary>
    protected override (float Ahead, float Aside) PlaceOf(int i) => i switch
    {
        0 => (0, 0),
        1 => (3.5f, -3.2f),
        2 => (3.5f, 3.2f),
        _ => (22 + i % 2 * 4, (i - 6) * 3.4f),
    };

    protected override void Begin() => TellSkills("MORTAR_R2_E1");

    internal override void Close()
    {
        // The flag is static and the last steps switch it on, so it would otherwise stay on for
        // whatever runs after this scene.
        InstanceController.DbgProjectileSim = false;
        base.Close();
    }

    protected override void Play()
    {
        Then("battle", () => TellPhase(Phase.BATTLE, 290), 0.5f);
        Then("things on the water", () =>
        {
            var own = Ship(Own);
            // The parts take over the own ship's place and rotation, so their local Z points ahead
            // of her. Middle and the splashes count on that.
            m_parts = Content.Load<SceneObject>("effectComponents")!.Copy();
            (m_parts.Transform.Position, m_parts.Transform.Rotation) = (own.Transform.Position, own.Transform.Rotation);
            m_parts.Active = true;
            InstanceController.Instance!.StartRoutine(SailRound());
        }, 2);
        Then("the boat's bow follows its way, and its name follows the boat", () =>
        {
            var (boat, name) = (m_parts.Find("Boat")!.Transform, m_parts.Find("Name")!.Transform);
            // It sails clockwise round its middle.
            var way = Vector3.Normalize(Vector3.Cross(Vector3.UnitY, boat.Position - Middle));
            // A dot product of 0.98 lets the bow be about 11 degrees off its way; the upper bound
            // leaves room for rounding just above 1.
            Assert.InRange(Vector3.Dot(way, boat.Forward), 0.98f, 1.001f);
            Assert.Equal(boat.Position, name.Position);
        }, 0);
        Then("signs face the camera, one of them upright", () =>
        {
            var eye = SimpleCamera.Instance!.Camera!.Transform.Position;
            var (name, board) = (m_parts.Find("Name")!.Transform, m_parts.Find("Board")!.Transform);
            Assert.InRange(Vector3.Dot(name.Forward, Vector3.Normalize(eye - name.Position)), 0.9999f, 1.0001f);
            // The board turns about the vertical only, so the direction to the camera is flattened
            // before it is compared; the name above must point at the camera in height too.
            Assert.InRange(Vector3.Dot(board.Forward, Vector3.Normalize((eye - board.Position) with { Y = 0 })), 0.9999f, 1.0001f);
        }, 0);
        Then("another boat circles and leaves a wake", () =>
        {
            var boat = m_parts.Find("Circling")!;
            // It circles with a radius of 1 round a fixed point in the parts' own axes, so its
            // distance from there must stay 1 wherever it is on its way.
            Assert.Equal(1, Vector3.Distance(new(-5.5f, 0, 9), boat.Transform.LocalPosition), 0.001f);
            Assert.InRange(boat.Require<ShipWake>().VisibleSegments, 4, 30);
        }, 0);
        Then("its life is logged", () =>
        {
            var heard = new List<string>();
            void Hear(LogLevel level, string text) => heard.Add(text);
            Log.Written += Hear;
            // The copy is made and destroyed within this one call, and the listener is there only
            // around it, so the list holds its whole life, in order, and nothing else.
            m_parts.Find("Circling")!.Copy(m_parts, "Second").DestroyNow();
            Log.Written -= Hear;
            Assert.Equal(["AWAKE Second", "ENABLE Second", "DISABLE Second", "DESTROY Second"], heard);
        }, 0);
        Then("one more on the column", () =>
        {
            var column = m_parts.Find("Column")!;
            // A copy begins where the first child stands, so the column itself has to move it on
            // to the fourth place, (0, 1.5, 3).
            column.Children[0].Copy(column);
        });
        Then("each stands above the one before", () => Assert.Equal([new(0, 0, 0), new(0, 0.5f, 1), new(0, 1, 2), new(0, 1.5f, 3)],
            m_parts.Find("Column")!.Children.Select(child => child.Transform.LocalPosition)), 0);
        Then("paddles", AddPaddles);
        Then("the ship circles", () => InstanceController.Instance!.StartRoutine(Circle(Ship(PaddleShip).Transform.Position)), 1.5f);
        Then("the outer wheel turns faster", () =>
        {
            var (left, right) = (Wheel("Left").GetFloat("SpeedLeft"), Wheel("Right").GetFloat("SpeedRight"));
            // She turns to starboard, so the left wheel is the outer one. The right must reach 2
            // and the left be at least 0.5 faster.
            Assert.InRange(right, 2, left - 0.5f);
            m_before = Wheel("Left").Transform.LocalRotation;
        }, 0.1f);
        // Two rotations are alike when the absolute dot product is near 1, as a quaternion and its
        // negative mean the same. Below 0.999 the wheel has turned by more than about 5 degrees.
        Then("all the time", () => Assert.InRange(MathF.Abs(Quaternion.Dot(m_before, Wheel("Left").Transform.LocalRotation)), 0, 0.999f), 1);
        Then("a shield for one side", AddShield, 1);
        Then("it stops what comes from there", SeeShield, 0);
        Then("a shock wave", () => m_blast = Visuals.Show("PowderBlast", Middle, Vector3.UnitY)!, 0.35f);
        // The sound's distance parameter must match the way from the blast to the camera within 1.
        Then("heard from as far as it is seen", () =>
            Assert.Equal(Vector3.Distance(Middle, SimpleCamera.Instance!.Camera!.Transform.Position), SoundEvents.GetParameter("bighit", m_blast, "distance")!.Value, 1f), 0);
        Then("it runs outwards", () => Assert.InRange(Engine.Scenes.FindOne<Shockwave>()!.Get<Decal>()!.Radius, 2, 9), 0.5f);
        Then("and is gone", () => { }, 1);
        Then("nothing of it is left", () => Assert.Null(Engine.Scenes.FindOne<Shockwave>()), 0);
        Then("no two splashes are the same", () =>
        {
            // Twelve splashes in two rows of six, X from -5 to 5, the rows at Z 4 and 9: number 7
            // lands at (-3, 0, 9).
            for (var i = 0; i < 12; i++)
                Visuals.Show("effects/battle/Splash", m_parts.Transform.ToWorld(new Vector3((i % 6 - 2.5f) * 2, 0, 4 + i / 6 * 5)), Vector3.UnitY);
            // Only effects without a parent count, each name once; the twelve must come to exactly
            // three names.
            Assert.Equal(3, Engine.Scenes.FindAll<EndsWithParticles>().Select(effect => effect.Object)
                .Where(effect => effect.Parent == null && effect.Name.StartsWith("Splash", StringComparison.Ordinal)).DistinctBy(effect => effect.Name).Count());
        }, 0.3f);
        Then("a shot as its simulation has it", () =>
        {
            // Switched on before the shot, so that its lines are there to be counted a second
            // later.
            InstanceController.DbgProjectileSim = true;
            Assert.True(Aiming.Instance!.Fire());
        }, 1);
        Then("each frame of it is drawn", () => Assert.InRange(Engine.Scenes.FindAll<LineRenderer>().Count(line => line.Object.Name == "Debug line"), 60, 200), 0);
    }

    private static Boat Ship(uint id) => InstanceController.Instance!.Boats[id];

    /// <summary>
    /// A point 5.5 ahead of the own ship, worked out from the parts, so it can be asked for only
    /// once they are placed.
    /// </summary>
    private Vector3 Middle => m_parts.Transform.ToWorld(new Vector3(0, 0, 5.5f));

    private System.Collections.IEnumerator SailRound()
    {
        while (m_parts.IsAlive())
        {
            // The angle grows by 0.8 radians a second whatever the frame rate, which makes one
            // round in nearly 8 seconds.
            m_turn += GameTime.Delta * 0.8f;
            var (sin, cos) = MathF.SinCos(m_turn);
            m_parts.Find("Boat")!.Transform.Position = Middle + new Vector3(sin, 0, cos) * 1.6f;
            yield return null;
        }
    }

    private static void AddPaddles()
    {
        var paddles = Content.Load<SceneObject>("paddles")!.CopyDetached("Paddles");
        foreach (var side in (string[])["Left", "Right"])
        {
            // The clip takes 6.2832 seconds for 360 degrees and its speed comes from the side's
            // own float, so that float reads as radians per second: at 2 a turn takes half as
            // long.
            paddles.Find(side)!.Require<Animator>().Machine = AnimationMachine.Parse(XElement.Parse($"""
                <machine><float name="Speed{side}"/>
                  <state name="Turning" speed="Speed{side}" loops="true"><set turn="0:0,0,0 6.2832:360,0,0 linear"/></state></machine>
                """));
        }
        // Attached and switched on only after both wheels have their machines. Wheel finds them
        // below MeshRoot by the name given to the copy.
        paddles.SetParent(Ship(PaddleShip).MeshRoot);
        paddles.Active = true;
    }

    private static Animator Wheel(string side) => Ship(PaddleShip).MeshRoot!.Find("Paddles/" + side)!.Require<Animator>();

    /// <summary>Says what the server would of a ship that goes to starboard.</summary>
    private System.Collections.IEnumerator Circle(Vector3 start)
    {
        const float speed = 1.3f, radius = 2;
        var begin = GameTime.Time;
        while (m_parts.IsAlive())
        {
            // Place, velocity, orientation and turning rate all come from this one angle and so
            // agree: at 0 she is at the start and heads along Z, then bears round at 1.3 / 2 =
            // 0.65 radians a second.
            var turn = (float)(GameTime.Time - begin) * speed / radius;
            var (sin, cos) = MathF.SinCos(turn);
            Tell(new PhysUpdate
            {
                object_id = PaddleShip,
                position = new Proto.Vector3 { x = start.X + (1 - cos) * radius, z = start.Z + sin * radius },
                velocity = new Proto.Vector3 { x = sin * speed, z = cos * speed },
                orientation = turn,
                angular_velocity = speed / radius,
                timestamp = FrameIn(0),
            });
            yield return null;
        }
    }

    /// <summary>A skill that no item has.</summary>
    private static void AddShield()
    {
        // Skill and projectile share one ID, and each table is processed again once its new row is
        // in, before the shield that needs them is switched on.
        StaticData.Skills.Data.Add(new SkillRow { ID = "AIR_SHIELD", AimingSpread = 110, VerticalSpread = 70, DistanceOffset = 0.2f });
        SkillRow.PostProcess(StaticData.Skills);
        StaticData.Projectiles.Data.Add(new ProjectileRow { ProjectileID = "AIR_SHIELD", Type = Data.ProjectileType.Type.SECTOR_SHIELD, Radius = 1.5f });
        ProjectileRow.PostProcess(StaticData.Projectiles);
        var shield = Content.Load<SceneObject>("sectorShield")!.CopyDetached();
        var dome = shield.Find("Dome")!;
        dome.Layer = Layers.Shield;
        // Both faces are drawn and no depth is written, so the dome shows from inside as well and
        // does not blot out what is drawn behind it.
        dome.Require<MeshRenderer>().Material = new Material("plain") { IsTransparent = true, WritesDepth = false, Culling = Culling.None, Colour = Colour.Parse("#9FE0FF/0.3") };
        shield.SetParent(Ship(ShieldedShip).MeshRoot);
        shield.Active = true;
    }

    private static void SeeShield()
    {
        var ship = Ship(ShieldedShip).MeshRoot!.Transform;
        // The ray starts 6 out from the ship at a height of 0.4 and runs inwards for 5.5. A dome
        // of radius 1.5 is met after roughly 4.5, hence the range below; from astern the ray must
        // meet nothing.
        RayHit? From(Vector3 side) => Physics.Raycast(new Ray(ship.ToWorld(side * 6 + new Vector3(0, 0.4f, 0)), Vector3.Transform(-side, ship.Rotation)), 5.5f, Projectile.ShieldMask);
        Assert.InRange(From(Vector3.UnitZ)!.Value.Distance, 4, 4.6f);
        Assert.Null(From(-Vector3.UnitZ));
    }
}
