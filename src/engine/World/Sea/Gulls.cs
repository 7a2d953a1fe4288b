/*
 * Creates the birds once, then computes each pose from the game time alone, so no error builds up
 * from frame to frame.
 */
using System.Numerics;

namespace Zorth.Engine;

/// <summary>Shows gulls that circle around their object, each at its own height and speed.</summary>
public sealed class Gulls : Behaviour
{
    [Bound] private int m_count = 5;
    private readonly List<(Transform Bird, float Reach, float Height, float Pace, float Start)> m_birds = [];

    protected internal override void OnCreate()
    {
        // Seeding with the count gives the same flock on each run; reordering the draws below
        // would change it.
        var dice = new Random(m_count);
        for (var i = 0; i < m_count; i++)
        {
            var bird = SceneObject.Create("Gull", Object);
            bird.Transform.LocalScale = new Vector3(0.62f);
            bird.AddComponent<ModelRenderer>(m => (m.Model, m.Forced) = ("gull", 1));
            // Reach is 1 to 3 and height -0.4 to 0.5. Pace is 0.28 to 0.48 radians a second, and
            // its sign alternates so that neighbours circle in opposite directions.
            m_birds.Add((bird.Transform, 1 + 2 * dice.NextSingle(), 0.9f * dice.NextSingle() - 0.4f, (i % 2 == 0 ? 1 : -1) * (0.28f + 0.2f * dice.NextSingle()), dice.NextSingle() * MathF.Tau));
        }
    }

    protected internal override void OnUpdate()
    {
        var time = (float)(GameTime.Time % 3600);
        foreach (var (bird, reach, height, pace, start) in m_birds)
        {
            var (sin, cos) = MathF.SinCos(start + pace * time);
            // The gulls rise and sink a little, and lean into their turn.
            bird.LocalPosition = new Vector3(sin * reach, height + 0.16f * MathF.Sin(time * 0.7f + start), cos * reach * 0.7f);
            // The heading follows the derivative of the position: at angle 0 with positive pace
            // the bird moves along +X, which gives 90 degrees.
            var heading = MathF.Atan2(cos * pace, -sin * 0.7f * pace) * 180 / MathF.PI;
            bird.LocalAngles = new Vector3(-6 * MathF.Cos(time * 0.7f + start), heading, -MathF.Sign(pace) * 24);
        }
    }
}
