/*
 * Builds a scene of sea, isles and ships from fixed tables, then keeps it going with shots and a
 * moving camera. OnCreate turns each ship's place on a picture into a point on the water by a ray
 * through the camera, then sails the ship back in time, so that ShowShip's own updates bring it to
 * that point when Start seconds have passed. From about then on, OnUpdate spawns muzzle flashes
 * and splashes at a steady pace, while OnLateUpdate moves the camera after the first ship. Both
 * rely on the order of s_ships, as ships are picked by index.
 */
using System.Numerics;
using Zorth.Client.Battle.SeaEffects;
using Zorth.Engine;

namespace Zorth.Game;

/// <summary>Shows ten ships in a fight on the open sea, without any rules of the game.</summary>
public sealed class SeaShow : Behaviour
{
    /// <summary>X and Y are the place on a picture of 1456 by 819 pixels; headings are in degrees.</summary>
    private static readonly (string Model, float X, float Y, float Heading, float Speed, bool Own)[] s_ships =
    [
        ("shooter", 820, 640, -6, 2.6f, true),
        ("defender", 1085, 455, -62, 1.9f, true),
        ("speeder", 372, 492, 42, 3.4f, true),
        ("striker", 425, 350, 66, 2.2f, true),
        ("fixer", 1150, 350, -80, 2.0f, true),
        ("enforcer", 567, 272, 130, 2.1f, false),
        ("reaper", 640, 322, 125, 2.8f, false),
        ("guardian", 730, 294, 78, 1.8f, false),
        ("trickster", 895, 306, 95, 0.5f, false),
        ("interceptor", 1032, 297, 80, 3.0f, false),
    ];

    /// <summary>
    /// Indices into s_ships, in firing order; the list repeats after its last entry. Reordering or
    /// removing ships changes who fires, and an index past the end would throw.
    /// </summary>
    private static readonly int[] s_shooters = [0, 1, 9, 3, 5, 0, 7, 4];

    private const string Map = """
        map show field=60,60,20
          waves .2
          isle beach -6.6,11.5 2 height=1.2 seed=3
          isle beach -16,25 6 height=6.5 seed=5 long=1.2
          isle beach -4,38 6.5 height=4.2 seed=2 long=1.6 turn=90
          isle beach 12.5,22 4.6 height=5.5 seed=7
          isle beach 36,70 9 height=8 seed=4
          use lighthouse 11,20.5 turn=200 scale=1.2
          use fort -5,37 scale=1.2
        """;

    private readonly List<ShowShip> m_ships = [];
    /// <summary>Seconds until all ships have reached their places in <see cref="s_ships"/>.</summary>
    public const float Start = 4.5f;

    private Camera m_camera = null!;
    private Vector2 m_followedTo;
    /// <summary>
    /// Time since the scene's load at which the next shot is due; the first comes at 4.4 seconds.
    /// </summary>
    private float m_next = Start - 0.1f;
    private int m_shots;

    public IReadOnlyList<ShowShip> Ships => m_ships;

    public Camera Camera => m_camera;

    public static SeaShow Create()
    {
        var show = SceneObject.Create("Sea show").AddComponent<SeaShow>();
        return show;
    }

    protected override void OnCreate()
    {
        var camera = SceneObject.Create("Camera");
        camera.Tag = "MainCamera";
        m_camera = camera.AddComponent<Camera>(c => c.Background = Colour.Parse("#2180DB"));
        // Place and angles must be set before the loop below, since the rays that place the ships
        // start from this camera.
        camera.Transform.Position = new Vector3(0, 2.05f, -3.4f);
        camera.Transform.LocalAngles = new Vector3(14.6f, 0, 0);
        SceneObject.Create("World").AddComponent<MapWorld>(w => w.File = MapReader.Read("show", Map));
        foreach (var (model, x, y, heading, speed, isOwnTeam) in s_ships)
        {
            var o = SceneObject.Create(model);
            o.AddComponent<ModelRenderer>(m =>
            {
                m.Model = model;
                m.Team = isOwnTeam ? ModelRenderer.OwnTeam : ModelRenderer.OtherTeam;
                // True for the first ship alone, the one that the camera follows: the list is
                // still empty while it is built.
                m.IsFine = m_ships.Count == 0;
            });
            if (o.Find("Weapon") is { } weapon)
                weapon.AddComponent<ModelRenderer>(m => m.Model = model + ".gun");
            o.AddComponent<HullFoam>();
            o.AddComponent<ShipWake>();
            var ship = o.AddComponent<ShowShip>();
            // Picture rows count downwards and the viewport's upwards, hence the 1 - y. The first
            // ship's 820, 640 becomes about 0.563, 0.219.
            var ray = m_camera.ViewportRay(new Vector2(x / 1456, 1 - y / 819));
            // Where the ray meets the plane of height 0; a ray that misses it gives the point at
            // 10 along the ray instead.
            var at = ray.At(ray.Hit(Vector3.Zero, Vector3.UnitY) ?? 10);
            ship.Heading = heading * MathF.PI / 180;
            ship.Speed = speed;
            ship.At = new Vector2(at.X, at.Z);
            // Ships at even indices turn to port and the others to starboard. The circle's radius
            // is speed / 0.3, so about 8.7 for the first ship's 2.6.
            ship.Turning = m_ships.Count % 2 == 0 ? -0.3f : 0.3f;
            // They reach their places after a few seconds, with their wakes behind them.
            ship.Sail(-Start);
            // Sail changes only the heading and the point on the map; this carries them over to
            // the transform.
            ship.Ride();
            m_ships.Add(ship);
        }
        // The ship at index 8 burns, and is the one that gets no Funnels below.
        Effects.Spawn("Smoke", new Vector3(0, 0.5f, 0), null, m_ships[8].Object);
        Effects.Spawn("Fire", new Vector3(0, 0.15f, 0), null, m_ships[8].Object);
        foreach (var ship in m_ships)
        {
            if (ship != m_ships[8])
                ship.Object.AddComponent<Funnels>();
        }
    }

    /// <summary>Keeps the camera behind the first ship.</summary>
    protected override void OnLateUpdate()
    {
        var followed = m_ships[0];
        var sinceStart = Math.Max(0, GameTime.SinceSceneLoad - Start);
        // Until Start the reference point moves along with the ship, so the shift below is zero
        // and the camera stands still while the ships sail into the picture.
        if (sinceStart == 0)
            m_followedTo = followed.At;
        m_camera.Transform.Position += new Vector3(followed.At.X - m_followedTo.X, 0, followed.At.Y - m_followedTo.Y);
        m_followedTo = followed.At;
        if (sinceStart == 0)
            return;
        var turn = followed.Turning * GameTime.Delta;
        var (sin, cos) = MathF.SinCos(turn);
        var arm = m_camera.Transform.Position - followed.Transform.Position;
        // Turns the arm from ship to camera about the vertical axis by as much as the ship turned
        // in this frame. The ship's height cancels out, so the camera doesn't bob with the waves.
        m_camera.Transform.Position = followed.Transform.Position + new Vector3(arm.X * cos + arm.Z * sin, arm.Y, arm.Z * cos - arm.X * sin);
        m_camera.Transform.LocalAngles += new Vector3(0, turn * 180 / MathF.PI, 0);
    }

    protected override void OnUpdate()
    {
        if (GameTime.SinceSceneLoad < m_next)
            return;
        // Added to the due time, not to the present one: after a slow frame the missed shots
        // follow, one a frame.
        m_next += 0.35f;
        var ship = m_ships[s_shooters[m_shots % s_shooters.Length]];
        // Shots 2, 5, 8 and so on are splashes, from -3 to 3 sideways of the ship and 4 to 8
        // further along Z. Shot 2 lands at +1, +6.
        if (m_shots % 3 == 2)
            Effects.Spawn("Splash", new Vector3(ship.At.X + 3 - m_shots % 7, 0, ship.At.Y + 4 + m_shots % 5));
        else if (ship.GetAllInChildren<ModelRenderer>(true).Select(m => m.Object.Find("Muzzle")).FirstOrDefault(m => m != null) is { } muzzle)
            Effects.Spawn("Muzzle", muzzle.Transform.Position, muzzle.Transform.Rotation);
        m_shots++;
    }
}
