using Zorth.Engine;
using Vector3 = System.Numerics.Vector3;

namespace Zorth.Client.Meta.Shops;

/// <summary>Moves its children through the water: fish to the side, bubbles upwards, each at its own speed.</summary>
public sealed class SeaLife : Behaviour
{
    /// <summary>In units of the canvas per second.</summary>
    [Bound] private float m_speed = 40;
    [Bound] private bool m_rises;

    /// <summary>How far they move before they start again.</summary>
    [Bound] private float m_way = 3000;

    /// <summary>An object that makes them move much faster while it is shown.</summary>
    [Bound] private SceneObject? m_danger;

    protected override void OnUpdate()
    {
        var factor = m_danger is { ActiveInScene: true } ? 12 : 1;
        foreach (var (i, child) in Object.Children.Index())
        {
            var step = m_speed * (0.6f + i * 0.37f % 0.8f) * factor * GameTime.Delta;
            var at = child.Transform.LocalPosition + (m_rises ? new Vector3(0, step, 0) : new Vector3(step, MathF.Sin((float)GameTime.Time + i) * 0.2f, 0));
            if ((m_rises ? at.Y : at.X) > m_way / 2)
                at -= m_rises ? new Vector3(0, m_way, 0) : new Vector3(m_way, 0, 0);
            child.Transform.LocalPosition = at;
        }
    }
}
