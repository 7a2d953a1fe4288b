/*
 * Checks the shared geometry and maths: swept circles, plane vectors, angles, numeric helpers,
 * noise and the amplitude map. Many expectations are exact, since client and server must compute
 * the same numbers. At builds moving circles, and Check compares each part of a sweep result. The
 * other tests pin the answers for NaN, zero and out-of-range input, on which callers may rely.
 */
using System.Numerics;

namespace Zorth.Client.Tests;

public class GeometryTests
{
    private static readonly PlaneVector s_e0 = new(0, 0), s_e1 = new(10, 0);

    private static Circle At(float x, float y, float vx = 0, float vy = 0, float r = 1) => new(new(x, y), new(vx, vy), r);

    /// <summary>
    /// Times are in units of the velocity. The impact vector runs from the circle's centre at first
    /// contact to the point of contact, or to the other circle's centre.
    /// </summary>
    private static void Check(Sweeper.SweepResult? result, float begin, float end, PlaneVector contact, PlaneVector impact)
    {
        Assert.NotNull(result);
        Assert.Equal((begin, end), (result.Value.Begin, result.Value.End));
        Assert.Equal(contact, result.Value.PointOfContact);
        Assert.Equal(impact, result.Value.ImpactVector);
    }

    [Fact]
    public void ACircleMeetsASegment()
    {
        // The centre starts 3 above the line and touches at 1 above, after 2 / 4 = 0.5. It leaves
        // at 1 below, after 4 / 4 = 1.
        Check(Sweeper.Sweep(At(5, 3, 0, -4), s_e0, s_e1), 0.5f, 1, new(5, 0), new(0, -1));
        Check(Sweeper.SweepCircleLineSegment(At(5, 3, 0, -4), s_e0, s_e1), 0.5f, 1, new(5, 0), new(0, -1));
        Check(Sweeper.SweepCircleLineSegment(At(5, -3, 0, 4), s_e0, s_e1), 0.5f, 1, new(5, 0), new(0, 1));
        // Beyond the end: it passes beside, or lies on the end.
        Assert.Null(Sweeper.SweepCircleLineSegment(At(12, 3, 0, -4), s_e0, s_e1));
        // At rest and overlapping, the contact has neither beginning nor end, so the times are
        // infinite.
        Check(Sweeper.SweepCircleLineSegment(At(10.5f, 0.5f), s_e0, s_e1), -Sweeper.inf, Sweeper.inf, new(10, 0), new(-0.5f, -0.5f));
        Check(Sweeper.SweepCircleLineSegment(At(-0.5f, 0.5f), s_e0, s_e1), -Sweeper.inf, Sweeper.inf, new(0, 0), new(0.5f, -0.5f));
        // At rest exactly its radius away counts as contact.
        Assert.NotNull(Sweeper.Sweep(At(5, 1), s_e0, s_e1));
    }

    [Fact]
    public void CirclesMeet()
    {
        Check(Sweeper.Sweep(At(0, 0, 4), At(4, 0)), 0.5f, 1.5f, new(3, 0), new(2, 0));
        // Two resting circles that just touch do not count as meeting, unlike a circle and a
        // segment.
        Assert.Null(Sweeper.Sweep(At(0, 0), At(2, 0)));
        Assert.Null(Sweeper.Sweep(At(0, 0, 4), At(4, 3)));
    }

    [Fact]
    public void EqualMassesSwapTheirSpeeds()
    {
        var (a, b) = (At(0, 0, 4), At(4, 0));
        a.M = b.M = 1;
        // Both move at their old speeds until 0.5 and at the new ones until 1. So a stops at 2,
        // and b goes from 4 to 6 in the second half.
        new Sweeper().Collide(0.5f, 1, ref a, ref b);
        Assert.Equal((new PlaneVector(0, 0), new PlaneVector(4, 0)), (a.V, b.V));
        Assert.Equal((new PlaneVector(2, 0), new PlaneVector(6, 0)), (a.X, b.X));
    }

    [Fact]
    public void PlaneVectors()
    {
        Assert.True(PlaneVector.zero.normalized.IsNaN);
        // Lerp does not clamp: a share of 2 goes twice as far.
        Assert.Equal(new PlaneVector(4, 8), PlaneVector.Lerp(new(0, 0), new(2, 4), 2));
        // The two zeros compare equal as floats, so their hashes must be equal too.
        Assert.Equal(new PlaneVector(0f, 1).GetHashCode(), new PlaneVector(-0f, 1).GetHashCode());
        Assert.Equal("[1.50, -2.00]", new PlaneVector(1.5f, -2).ToString());
        Assert.Equal(new Vector3(1, 7, 2), new Vector3(1, 0, 2).ToPlane().ToWorld(7));
    }

    [Fact]
    public void AnglesWrap()
    {
        Assert.Equal(MathF.PI, Maths.WrapAngle(MathF.PI));
        // In radians both ends, pi and -pi, stay as they are. The version in degrees turns 180
        // into -180.
        Assert.Equal(-MathF.PI, Maths.WrapAngle(-MathF.PI));
        Assert.Equal(-MathF.PI / 2, Maths.WrapAngle(3 * MathF.PI / 2), 5);
        Assert.Equal(-7 + Maths.Tau, Maths.WrapAngle(-7), 5);
        Assert.True(float.IsNaN(Maths.WrapAngle(float.NaN)));
        foreach (var degrees in (float[])[180, -180, 540])
            Assert.Equal(-180, Maths.WrapAngleDeg(degrees));
        // The short way from 3 to -3 leads across pi. A plain average would point the opposite
        // way, to 0.
        Assert.Equal(MathF.PI, Maths.LerpAngle(3, -3, 0.5f), 5);
    }

    [Fact]
    public void OddNumbersHaveTheirAnswers()
    {
        var value = 5f;
        Assert.True(Maths.Clamp(ref value, 0, 3));
        Assert.Equal(3, value);
        Assert.False(Maths.Clamp(ref value, 0, 3));
        Assert.Equal(0, Maths.ClampNaNSafe(float.NaN, 0, 1));
        Assert.Equal(0, Maths.Sign(float.NaN));
        // An empty input range would divide by zero, so the lower output is returned. Input beyond
        // the range is held at its end, as the next check shows.
        Assert.Equal(10, Maths.LinearMap(2, 2, 10, 20, 7));
        Assert.Equal(200, Maths.LinearMap(0, 10, 100, 200, 15));
        // Negative indices wrap from the end, so -6 in a length of 5 is 4. A length of 0 returns
        // the index unchanged.
        Assert.Equal([4, 0, 4, 3], [Maths.WrapIndex(-1, 5), Maths.WrapIndex(5, 5), Maths.WrapIndex(-6, 5), Maths.WrapIndex(3, 0)]);
        Assert.Equal([-0.25f, 0.25f], [Maths.SignedPow(-0.5f, 2), Maths.SignedPow(0.5f, 2)]);
        // A plain power of a negative base with a fractional exponent is NaN. Here the sign is set
        // aside and put back.
        Assert.Equal(-2, Maths.SignedPow(-8, 1 / 3f), 5);
        Assert.Equal([0, 10, 3, 0], [Maths.Log2i(1), Maths.Log2i(1024), Maths.Log2i(6), Maths.Log2i(0)]);
        // Only the fractions of the coordinates count, here 0.5 and 0.25.
        Assert.Equal(0.5f, Maths.BilinearInterpolation(2.5f, 7.25f, 0, 0, 1, 1));
        Assert.Equal(1.23f, Maths.Truncate(1.239f, 2), 5);
        Assert.Equal(new Vector2(1, 2), Maths.Intersect(new(0, 2), new(5, 2), new(1, 0), new(1, 9)));
        Assert.Equal(90, Maths.FovHorizontalToVertical(Maths.FovVerticalToHorizontal(90, 1.6f), 1.6f), 3);
    }

    [Fact]
    public void RotationsFollowTheShipsHeading()
    {
        // The axis has length 2, so it must be normalised for the result to be a pure turn. A
        // positive quarter turn about Y takes +Z to +X.
        var quarter = Vector3.Transform(Vector3.UnitZ, Maths.QuatAngleAxis(MathF.PI / 2, new(0, 2, 0)));
        Assert.Equal(1, quarter.X, 5);
        Assert.Equal(1, Vector3.Transform(Vector3.UnitZ, Maths.Euler(0, MathF.PI / 2, 0)).X, 5);
    }

    [Fact]
    public void TheNoiseFieldIsTheServers()
    {
        // This is the well-known first output of MT19937 for its default seed. The noise table is
        // pinned as well, since another table would mean another sea.
        Assert.Equal(3499211612, new MersenneTwister(5489).Next());
        var noise = new SimplexNoise2D(24301);
        Assert.Equal([247, 21, 151, 209, 82, 193, 50, 98, 10, 181, 17, 197, 68, 48, 78, 100], noise.Permutations[..16].ToArray());
        Assert.Equal(175, noise.Permutations.ToArray().Distinct().Count());
        Assert.Equal(0, noise.Generate(0, 0));

        var random = new Random(1);
        var (least, most, step) = (0f, 0f, 0f);
        for (var i = 0; i < 20_000; i++)
        {
            var (x, y) = (random.NextSingle() * 400 - 200, random.NextSingle() * 400 - 200);
            var value = noise.Generate(x, y);
            (least, most) = (MathF.Min(least, value), MathF.Max(most, value));
            // Points 0.001 apart may differ by 0.02 at most, which would expose a jump at a cell
            // border.
            step = MathF.Max(step, MathF.Abs(noise.Generate(x + 0.001f, y) - value));
        }
        Assert.InRange(least, -1.01f, -0.8f);
        Assert.InRange(most, 0.8f, 1.01f);
        Assert.InRange(step, 0, 0.02f);
    }

    [Fact]
    public void AmplitudesVaryOverTheMap()
    {
        // A map without data scales by 1, which leaves waves unchanged, though its Max is 0.
        Assert.Equal((1f, 0f), (new AmplitudeMap().Sample(3, 4), new AmplitudeMap().Max));
        Assert.Equal(0.4f, new AmplitudeMap([.4f, .4f, .4f, .4f, .4f, .4f, .4f, .4f, .4f], 3, 20).Sample(500, 0));

        // Three nodes over a size of 20 lie at -10, 0 and 10, with the only 2 in the middle.
        // Halfway to a neighbour gives 1, and the middle of a cell gives 2 / 4 = 0.5.
        var grid = new AmplitudeMap([0, 0, 0, 0, 2, 0, 0, 0, 0], 3, 20);
        Assert.Equal(2, grid.Max);
        Assert.Equal(2, grid.Sample(0, 0));
        Assert.Equal(1, grid.Sample(new Vector2(-5, 0)));
        Assert.Equal(0.5f, grid.Sample(-5, -5));
        // On the edges and outside the grid says nothing.
        Assert.Equal([1, 1, 1], [grid.Sample(-10, 0), grid.Sample(9, 0), grid.Sample(0, 40)]);
    }
}
