using Zorth.Engine;

namespace Zorth.Client.Battle.Hud;

/// <summary>Two arrows that light up when the player turns the rudder.</summary>
public sealed class TurningIndicator : Behaviour
{
    private const float Dimmed = 0.3f;

    [Bound] private Image m_left = null!;
    [Bound] private Image m_right = null!;

    protected override void OnStart() => SetSteering(0);

    /// <param name="direction">The rudder from -1 to 1; positive is to port.</param>
    public void SetSteering(float direction)
    {
        m_left.Colour = Lit(direction);
        m_right.Colour = Lit(-direction);
    }

    private static Colour Lit(float share) => new(1, 1, 1, Dimmed + (1 - Dimmed) * Math.Clamp(share, 0, 1));
}
