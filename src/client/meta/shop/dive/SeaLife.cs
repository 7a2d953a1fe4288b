using Zorth.Engine;
using Vector3 = System.Numerics.Vector3;

namespace Zorth.Client.Meta.Shops;

/// <summary>Lets its children drift through the water: fish to the side, bubbles upwards, each at its own pace.</summary>
public sealed class SeaLife : Behaviour
{
    /// <summary>Units of the canvas a second.</summary>
    [Bound] private float m_speed = 40;
    [Bound] private bool m_rises;

    /// <summary>Who comes to the end begins anew so far back.</summary>
    [Bound] private float m_way = 3000;

    /// <summary>While it is shown, everybody flees.</summary>
    [Bound] private SceneObject? m_danger;

    protected override void OnUpdate()
    {
        var haste = m_danger is { ActiveInScene: true } ? 12 : 1;
        foreach (var (i, child) in Object.Children.Index())
        {
            var pace = m_speed * (0.6f + i * 0.37f % 0.8f) * haste * GameTime.Delta;
            var at = child.Transform.LocalPosition + (m_rises ? new Vector3(0, pace, 0) : new Vector3(pace, MathF.Sin((float)GameTime.Time + i) * 0.2f, 0));
            if ((m_rises ? at.Y : at.X) > m_way / 2)
                at -= m_rises ? new Vector3(0, m_way, 0) : new Vector3(m_way, 0, 0);
            child.Transform.LocalPosition = at;
        }
    }
}
