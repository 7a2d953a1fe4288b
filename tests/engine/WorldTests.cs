/*
 * Exercises the engine through a scene without a window: cameras and their rays, raycasts against
 * colliders, visibility, particles, materials, textures and the sea. Each test builds its own
 * objects, then either asks the engine at once or moves time on with Step or Run and looks at the
 * outcome. The test framework makes a new instance for each test and disposes it afterwards, so
 * the loop, and the scene the helpers fill, are not carried from one test to the next by this
 * class.
 */
using System.Numerics;

namespace Zorth.Engine.Tests;

public sealed class WorldTests : IDisposable
{
    /// <summary>
    /// The first camera test relies on this size: its 800 and 450 are half of 1600 and 900.
    /// </summary>
    private readonly HeadlessLoop m_loop = new(1600, 900, 0.1f);

    public void Dispose() => m_loop.Dispose();

    /// <summary>
    /// Position and angles are set before the camera is added; fill goes to AddComponent, and null
    /// becomes an action that does nothing.
    /// </summary>
    private static Camera AddCamera(Vector3 at, Vector3 angles = default, Action<Camera>? fill = null)
    {
        var o = SceneObject.Create("Camera");
        o.Transform.Position = at;
        o.Transform.LocalAngles = angles;
        return o.AddComponent<Camera>(fill ?? (_ => { }));
    }

    /// <summary>
    /// Compares by distance, because rotation and projection leave rounding errors that exact
    /// equality would not forgive.
    /// </summary>
    private static void Near(Vector3 expected, Vector3 real, float within = 0.001f) =>
        Assert.True(Vector3.Distance(expected, real) < within, $"expected {expected}, not {real}");

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void WhatACameraSeesAtAPointLiesOnThatPointsRay(bool orthographic)
    {
        var camera = AddCamera(new Vector3(3, 4, 5), new Vector3(20, 70, 0), c => c.IsOrthographic = orthographic);
        // Nine ahead, two to the right and one down. Screen Y grows upwards, so a point below the
        // middle has a Y under 450.
        var place = camera.Transform.Position + camera.Transform.Forward * 9 + camera.Transform.Right * 2 - camera.Transform.Up;
        var seen = camera.WorldToScreen(place);
        Assert.True(seen.X > 800 && seen.Y < 450, $"right of and below the middle, not {seen}");
        // Z is the depth along the camera's forward axis. The straight distance would be the root
        // of 81 + 4 + 1, about 9.27.
        Assert.Equal(9, seen.Z, 3);
        var ray = camera.ScreenRay(new Vector2(seen.X, seen.Y));
        // The dot product gives how far along the ray the point lies, taking the direction as of
        // unit length. At returns the ray's nearest point to the place, which matches only if the
        // ray really passes through it.
        Near(place, ray.At(Vector3.Dot(place - ray.Origin, ray.Direction)));
        Near(place, camera.ScreenToWorld(new Vector2(seen.X, seen.Y), 9));
    }

    [Fact]
    public void AHeadingOf90DegreesLooksAlongXAndWhatLiesBehindIsNegative()
    {
        var camera = AddCamera(default, new Vector3(0, 90, 0));
        // A heading of 90 degrees turns the view from +Z to +X, so this point is dead ahead: the
        // middle of the viewport, at depth 10.
        Near(new Vector3(0.5f, 0.5f, 10), camera.WorldToViewport(new Vector3(10, 0, 0)));
        Assert.True(camera.WorldToViewport(new Vector3(-10, 0, 0)).Z < 0);
    }

    private static T AddCollider<T>(Vector3 at, Action<T>? fill = null, int layer = 0) where T : Collider, new()
    {
        var o = SceneObject.Create(typeof(T).Name);
        o.Layer = layer;
        o.Transform.Position = at;
        return o.AddComponent<T>(fill ?? (_ => { }));
    }

    [Fact]
    public void ARayMeetsTheNearestColliderOfItsLayersWhereItStandsNow()
    {
        // Along the ray the door comes first, then the box, whose front face is at 5 - 1 = 4, then
        // the ball, which begins at 10 - 1 = 9.
        var box = AddCollider<BoxCollider>(new Vector3(0, 0, 5), b => b.Size = new Vector3(2, 2, 2));
        var ball = AddCollider<SphereCollider>(new Vector3(0, 0, 10), s => s.Radius = 1, 3);
        var door = AddCollider<BoxCollider>(new Vector3(0, 0, 2), b => b.IsTrigger = true);
        var ray = new Ray(Vector3.Zero, Vector3.UnitZ);

        var hit = Physics.Raycast(ray)!.Value;
        Assert.Same(box, hit.Collider);
        Near(new Vector3(0, 0, 4), hit.Point);
        Near(-Vector3.UnitZ, hit.Normal);
        // The layers are a bit mask: 1 << 3 admits layer 3, so the nearer box on layer 0 is passed
        // over.
        Assert.Same(ball, Physics.Raycast(ray, layers: 1 << 3)!.Value.Collider);
        Assert.Same(door, Physics.Raycast(ray, triggers: true)!.Value.Collider);
        // The box begins at 4, beyond a reach of 3, and the door is a trigger, which a plain ray
        // ignores.
        Assert.Null(Physics.Raycast(ray, 3));

        // No step of the loop lies between the move and the ray, so the query has to use the
        // transform as it is now.
        box.Transform.Position = new Vector3(5, 0, 5);
        Assert.Same(ball, Physics.Raycast(ray)!.Value.Collider);
        ball.Enabled = false;
        Assert.Null(Physics.Raycast(ray));
    }

    [Fact]
    public void AMeshIsMetFromItsFrontOnlyTurnedAndScaledWithItsObject()
    {
        // The order of the corners makes the front of this square look up, towards +Y.
        var mesh = new Mesh { Positions = [new(-1, 0, -1), new(-1, 0, 1), new(1, 0, 1), new(1, 0, -1)], Triangles = [0, 1, 2, 0, 2, 3] };
        var floor = AddCollider<MeshCollider>(new Vector3(0, 2, 0), c => c.Mesh = mesh);
        // The square reaches from -1 to 1, so the ray at 3, 3 meets it only once the scale has
        // stretched it to -4 and 4.
        floor.Transform.LocalScale = new Vector3(4);
        var down = new Ray(new Vector3(3, 9, 3), -Vector3.UnitY);
        Near(new Vector3(3, 2, 3), Physics.Raycast(down)!.Value.Point);
        Assert.Null(Physics.Raycast(new Ray(new Vector3(3, -9, 3), Vector3.UnitY)));
        // Half a turn about X puts the front underneath, and the same ray from above now finds the
        // back.
        floor.Transform.LocalAngles = new Vector3(180, 0, 0);
        Assert.Null(Physics.Raycast(down));
    }

    [Fact]
    public void OnlyWhatACameraSeesCountsAsVisible()
    {
        AddCamera(default);
        MeshRenderer Add(Vector3 at, int layer = 0)
        {
            var o = SceneObject.Create("Thing");
            o.Layer = layer;
            o.Transform.Position = at;
            return o.AddComponent<MeshRenderer>(r => r.Mesh = new Mesh { Positions = [default, Vector3.UnitX, Vector3.UnitY], Triangles = [0, 1, 2] });
        }
        // The hidden one stands exactly where the visible one does, so its layer alone makes the
        // difference.
        var (ahead, behind, hidden) = (Add(new Vector3(0, 0, 9)), Add(new Vector3(0, 0, -9)), Add(new Vector3(0, 0, 9), 5));
        Camera.Main!.Layers = ~(1 << 5);
        m_loop.Step(3);
        Assert.Equal((true, false, false), (ahead.IsVisible, behind.IsVisible, hidden.IsVisible));
    }

    [Fact]
    public void ParticlesLiveTheirTimeAfterTheSourceStopped()
    {
        var particles = SceneObject.Create("Smoke").AddComponent<Particles>(p => (p.Rate, p.Life, p.Speed) = (10, new Vector2(1), Vector2.One));
        // Ten a second for 0.55 seconds makes about five; the range allows for where the frames
        // fall.
        m_loop.Run(0.55);
        Assert.InRange(particles.Count, 4, 6);
        particles.Stop();
        m_loop.Run(0.3);
        Assert.True(particles.IsAlive);
        // One particle is given a longer life. The others, with one second each, are gone after
        // the next 1.2 seconds, and it alone remains.
        particles.Live[0].Life = 5;
        m_loop.Run(1.2);
        Assert.Equal(1, particles.Count);
        particles.Emit(3);
        Assert.Equal(4, particles.Count);
    }

    private sealed class Watcher : Behaviour, IParticlesHit
    {
        public int Hits;

        public void OnParticleHit(Particles particles, Vector3 point) => Hits++;
    }

    [Fact]
    public void ParticlesThatCrossAPlaneHitItOnce()
    {
        var plane = SceneObject.Create("Plane");
        var watcher = plane.AddComponent<Watcher>();
        var source = SceneObject.Create("Rain");
        source.Transform.Position = new Vector3(0, 1, 0);
        // Pitched by 90 degrees, the source sends its particles straight down; at speed 2 they
        // cover the one unit to the plane in half a second.
        source.Transform.LocalAngles = new Vector3(90, 0, 0);
        var particles = source.AddComponent<Particles>(p => (p.Rate, p.Burst, p.Loops, p.Life, p.Speed) = (0, 5, false, new Vector2(9), new Vector2(2)));
        particles.Planes.Add(plane.Transform);
        m_loop.Run(2);
        Assert.Equal(5, watcher.Hits);
        // Their life of 9 seconds is far from over after 2, so it is the hit that ended them.
        Assert.Equal(0, particles.Count);
    }

    [Fact]
    public void AnOwnMaterialLeavesTheSharedOneAsItIs()
    {
        var shared = new Material("solid");
        var (a, b) = (SceneObject.Create("A").AddComponent<MeshRenderer>(), SceneObject.Create("B").AddComponent<MeshRenderer>());
        a.SharedMaterial = b.SharedMaterial = shared;
        // Reading Material gives this renderer a material of its own, which takes the changes;
        // SharedMaterial would hand out the common one.
        a.Material.Set("_Tint", Colour.Black);
        a.Material.SetKeyword("PIXEL", true);
        Assert.Same(shared, b.SharedMaterial);
        Assert.False(shared.Values.Has("_Tint") || shared.HasKeyword("PIXEL"));
        Assert.True(a.Material.HasKeyword("PIXEL"));
    }

    [Fact]
    public void APictureComesBackFromItsFileAndTakesChangesOfAPart()
    {
        // Four bytes a pixel, the last being alpha. The half transparent and the empty pixel show
        // that colour and alpha survive the PNG unchanged.
        byte[] pixels = [255, 0, 0, 255, 0, 64, 0, 128, 0, 0, 0, 0, 9, 8, 7, 255];
        var read = PictureFile.Read(PictureFile.ToPng(2, 2, pixels))!.Value;
        Assert.Equal(pixels, read.Pixels);
        Assert.Null(PictureFile.Read("no picture at all"u8));
        using var texture = new Texture(2, 2, read.Pixels);
        // Column 1, row 0, one wide and two high: the second and fourth pixels change, the first
        // and third stay.
        texture.Update(1, 0, 1, 2, [1, 1, 1, 1, 2, 2, 2, 2]);
        Assert.Equal([255, 0, 0, 255, 1, 1, 1, 1, 0, 0, 0, 0, 2, 2, 2, 2], texture.Read());
        // Eight bytes are right for two pixels, but column 1 plus a width of 2 passes the edge of
        // a texture two wide.
        Assert.Throws<ArgumentOutOfRangeException>(() => texture.Update(1, 1, 2, 1, new byte[8]));
    }

    [Fact]
    public void BuoysRideOnTheWavesThatAreSeen()
    {
        SceneObject.Create("Sea").AddComponent<SeaSurface>();
        var buoy = SceneObject.Create("Buoy");
        buoy.Transform.Position = new Vector3(4, 0, 7);
        buoy.AddComponent<Bobbing>();
        for (var i = 0; i < 20; i++)
        {
            m_loop.Step();
            // Compared after every step, so a buoy that lagged one frame behind the waves would be
            // noticed.
            Assert.Equal(SeaSurface.Current!.Height(4, 7), buoy.Transform.Position.Y, 4);
        }
    }
}
