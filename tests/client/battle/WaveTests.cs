/*
 * Checks the wave field on which client and server must agree without exchanging heights. Make
 * builds fields with the same parameters, so two of them can be compared number by number after
 * Cover has prepared each for a stretch of time. The grid lookups are held against the accurate
 * versions, and the tests also pin what happens outside the grid, when time moves on or jumps
 * back, and when amplitudes shrink the waves.
 */
using System.Numerics;
using Zorth.Rules.Waves;

namespace Zorth.Client.Tests;

public class WaveTests
{
    private static WaveField Make(Vector2? drift = null, AmplitudeMap? amplitudes = null, float multiplier = 0.25f) =>
        new(new Vector2(0.11f), drift ?? new Vector2(1, -0.6f), multiplier, 0, amplitudes, new Vector2(-60), new Vector2(60));

    [Fact]
    public void BothEndsSeeTheSameSeaWheneverTheyLookedFirst()
    {
        var (client, server) = (Make(), Make());
        client.Cover(3.7f, 400);
        server.Cover(17.21f, 300);
        var random = new Random(2);
        // Times run from 18 to just under 308, after both starts of 3.7 and 17.21, so both fields
        // have an answer for each sample.
        for (var i = 0; i < 5000; i++)
        {
            var (x, z, t) = (random.NextSingle() * 120 - 60, random.NextSingle() * 120 - 60, 18 + random.NextSingle() * 290);
            var here = client.NormalAndHeight(x, z, t);
            Assert.Equal(here, server.NormalAndHeight(x, z, t));
            Assert.Equal(here.W, client.Height(x, z, t));
            // The two fields must agree to the bit, but the grid may differ from the accurate
            // height by up to 0.015.
            Assert.InRange(MathF.Abs(here.W - client.HeightAccurate(x, z, t)), 0, 0.015f);
            var exact = client.NormalAndHeightAccurate(x, z, t);
            var normal = Vector3.Normalize(client.Normal(x, z, t));
            Assert.InRange(Vector3.Distance(normal, new Vector3(exact.X, exact.Y, exact.Z)), 0, 0.05f);
        }
    }

    [Fact]
    public void OutsideTheGridTheSeaIsFlat()
    {
        var field = Make();
        // Before the first Cover there is no grid, and the field answers with height 0 and a
        // normal straight up.
        Assert.Equal((0f, Vector3.UnitY), (field.Height(0, 0, 0), field.Normal(0, 0, 0)));
        field.Cover(0, 60);
        Assert.Equal((0f, Vector3.UnitY), (field.Height(500, 0, 0), field.Normal(0, -500, 0)));
        Assert.NotEqual(0, field.Height(-59.9f, 59.9f, 60));
        Assert.NotEqual(0, field.Height(59.9f, -59.9f, 0));
    }

    [Fact]
    public void TheGridGoesOnWithoutAJump()
    {
        var field = Make();
        field.Cover(0, 60);
        var first = field.Grid;
        var ahead = Make();
        ahead.Cover(0, 200);
        for (var t = 0f; t < 130; t += 0.25f)
        {
            field.Cover(t, 60);
            Assert.Equal(ahead.Height(3, 4, t), field.Height(3, 4, t));
        }
        // The loop runs past the first 60 seconds, so the grid must have been replaced on the way.
        Assert.NotSame(first, field.Grid);
        // The clock starts anew each day.
        field.Cover(86_399, 60);
        field.Cover(0.5f, 60);
        Assert.Equal(ahead.Height(3, 4, 0.5f), field.Height(3, 4, 0.5f));
    }

    [Fact]
    public void AmplitudesScaleHeightAndLean()
    {
        var calm = Make(amplitudes: new AmplitudeMap([0.5f, 0.5f, 0.5f, 0.5f], 2, 100), multiplier: 1);
        var rough = Make(multiplier: 1);
        calm.Cover(0, 30);
        rough.Cover(0, 30);
        Assert.Equal(rough.Height(7, 3, 2) / 2, calm.Height(7, 3, 2), 5);
        Assert.Equal(rough.Normal(7, 3, 2).X / 2, calm.Normal(7, 3, 2).X, 5);
        // Only the sideways part of the normal halves, so Normal does not return unit length and
        // callers normalise it themselves.
        Assert.Equal(rough.Normal(7, 3, 2).Y, calm.Normal(7, 3, 2).Y);
        Assert.True(calm.IsOverWater(new Vector3(7, 2, 3), 2));
    }
}
