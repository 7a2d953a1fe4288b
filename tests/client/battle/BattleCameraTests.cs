/*
 * Tests the battle camera and what goes with it: the blending of views by priority, the sight of
 * the ship beside coasts, the placing of indicator arrows and the fading of shakes. The coast test
 * runs once for each map that has game modes and tries many ship positions and directions on it,
 * with ShareOfLand as the measure of a bad picture. The others need only a few objects and the
 * headless loop.
 */
using System.Numerics;
using Zorth.Client.Battle.Combat;
using Zorth.Client.Battle.Hud;
using Zorth.Engine;

namespace Zorth.Client.Tests;

public sealed class BattleCameraTests : IDisposable
{
    /// <summary>
    /// Adds no behaviour, so a view stays where Look puts it.
    /// </summary>
    private sealed class Still : CameraController;

    private readonly HeadlessLoop m_loop = new();

    public void Dispose() => m_loop.Dispose();

    private static Still Look(int priority, float weight, Vector3 from)
    {
        var made = SceneObject.Create("View").AddComponent<Still>();
        (made.Weight, made.PositionTarget) = (weight, from);
        made.Priority = priority;
        return made;
    }

    [Fact]
    public void ViewsAreBlendedFromTheLowestPriorityUp()
    {
        var over = Look(2, 0.5f, new Vector3(0, 10, 0));
        var camera = SceneObject.Create("Camera");
        camera.AddComponent<Camera>();
        var rig = camera.AddComponent<SimpleCamera>();
        // The lowest one counts fully, whatever its weight; who woke before the rig is there too.
        Look(1, 0, new Vector3(0, 20, 0));
        rig.Reset(Vector3.UnitZ, Vector3.Zero);
        m_loop.Run(3);
        // Half of the way from the lower view's 20 to the upper one's 10.
        Assert.Equal(15, camera.Transform.Position.Y, 0.01f);
        over.Enabled = false;
        m_loop.Run(3);
        Assert.Equal(20, camera.Transform.Position.Y, 0.01f);
    }

    public static TheoryData<string> Battlegrounds =>
        [.. Directory.GetFiles(Path.Combine(Content.Root, "maps"), "*.txt").Select(file => Path.GetFileNameWithoutExtension(file)).Where(name => MapFile.Load(name)!.Modes.Length > 0)];

    /// <summary>Beside every coast, whichever way the view goes: land that would fill the picture is taken out of it.</summary>
    [Theory]
    [MemberData(nameof(Battlegrounds))]
    public void NoCoastFillsThePicture(string name)
    {
        // Land distances from 0.3 to 1.3 count as beside the coast. The camera looks down at 14
        // degrees from 4.5 units away, or from as near as 3.2 where land is in the way.
        const float OFF = 0.8f, HEIGHT = 1.3f, NEAREST = 3.2f, DISTANCE = 4.5f, ANGLE = 14 * MathF.PI / 180;
        var map = MapFile.Load(name)!;
        var land = MapScenery.ComputeShadows(map, MapScenery.Build(map, ModelLibrary.Shared, Vector3.One), Vector3.One);
        var (pierced, faults) = (0, new List<string>());
        for (var x = -map.HalfWidth; x <= map.HalfWidth; x++)
        {
            for (var z = -map.HalfHeight; z <= map.HalfHeight; z++)
            {
                if (MathF.Abs(map.LandDistance.Sample(x, z) - OFF) > 0.5f)
                    continue;
                for (var turn = 0; turn < 16; turn++)
                {
                    // SinCos gives the sine first, so turn 0 puts the camera on the +Z side and
                    // each turn moves it 22.5 degrees towards +X.
                    var (east, north) = MathF.SinCos(turn * MathF.Tau / 16);
                    var behind = new Vector3(east * MathF.Cos(ANGLE), MathF.Sin(ANGLE), north * MathF.Cos(ANGLE));
                    var mast = new Vector3(x, HEIGHT, z);
                    // The eye stops at the first land behind the ship but never nearer than 3.2.
                    // With land at 2 it goes to 3.2 all the same, and that land then stands
                    // between eye and ship.
                    var eye = mast + behind * MathF.Max(land.FindHit(mast, behind, DISTANCE) ?? DISTANCE, NEAREST);
                    if (ViewObstruction.IsHidden(land, eye, mast, false))
                        pierced++;
                    else if (ShareOfLand(land, eye, mast) is > 0.5f and var share)
                        faults.Add($"{x},{z}, seen from {turn * 22.5f}: {share:0.00}");
                }
            }
        }
        TestContext.Current.TestOutputHelper!.WriteLine($"{name}: {pierced} pierced, {faults.Count} faults");
        Assert.Empty(faults);
    }

    /// <summary>How much of the picture's upper half is land that stands nearer than the ship.</summary>
    private static float ShareOfLand(SeenLand land, Vector3 eye, Vector3 ship)
    {
        var way = ship - eye;
        // As long as the line of sight, so the outermost columns, at 4 × 0.25, look 45 degrees to
        // either side.
        var right = Vector3.Normalize(Vector3.Cross(Vector3.UnitY, way)) * way.Length();
        var (all, hidden) = (0, 0);
        for (var column = -4; column <= 4; column++)
        {
            for (var row = 0; row < 4; row++, all++)
            {
                var ray = way + right * (column * 0.25f) + Vector3.UnitY * (row * 0.15f * way.Length());
                // Only the first 70% of each ray counts, which leaves out land about as far off as
                // the ship. There are 9 × 4 = 36 rays, so 19 hits make a fault.
                if (land.FindHit(eye, Vector3.Normalize(ray), ray.Length() * 0.7f) != null)
                    hidden++;
            }
        }
        return (float)hidden / all;
    }

    [Fact]
    public void ArrowsToShipsAsternKeepApartAndInTheirPlaces()
    {
        var taken = new List<float>();
        foreach (var ship in (float[])[180, 181, 178, 180])
            taken.Add(PlayerIndicators.FreeAngle(ship, taken, 0));
        // The remainder measures the gap round the circle: 350 and 10 are 20 apart, not 340. Equal
        // angles pass here because each arrow is also compared with itself, so the next line has
        // to rule out duplicates.
        Assert.All(taken, a => Assert.All(taken, b => Assert.True(a.Equals(b) || MathF.Abs(MathF.IEEERemainder(a - b, 360)) > 20)));
        Assert.Equal(4, taken.Distinct().Count());
        // A ship that crosses the wake doesn't make the arrows swap.
        Assert.True(PlayerIndicators.FreeAngle(179.9f, [180], 22) > 180 && PlayerIndicators.FreeAngle(180.1f, [180], -22) < 180);
        // An angle with no arrow near it is returned unchanged.
        Assert.Equal(90, PlayerIndicators.FreeAngle(90, taken, 0));
    }

    [Fact]
    public void ShakesFadeAndKeepTheirDistance()
    {
        var shaker = new CameraShaker();
        shaker.Add(new ShakeEffect(Vector3.Zero, 10, 1, -7, 1, 5));
        m_loop.Run(0.1);
        // The shaker is no component of the scene, so the test has to update it after the loop has
        // moved time on.
        shaker.Update();
        Assert.NotEqual(Vector3.Zero, shaker.Apply(new Vector3(0.5f, 0, 0), 0));
        Assert.Equal(Vector3.Zero, shaker.Apply(new Vector3(6, 0, 0), 0));
        for (var i = 0; i < 60; i++)
        {
            m_loop.Step();
            shaker.Update();
        }
        Assert.Equal(Vector3.Zero, shaker.Apply(new Vector3(0.5f, 0, 0), 0));
    }
}
