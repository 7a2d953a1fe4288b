using System.Numerics;

namespace Zorth.Client.Battle.Combat;

/// <summary>The sum of all effects that shake the camera at the moment.</summary>
public sealed class CameraShaker
{
    private readonly List<ShakeEffect> m_effects = [];

    public void Add(ShakeEffect effect) => m_effects.Add(effect);

    public void Update()
    {
        for (var i = m_effects.Count - 1; i >= 0; i--)
        {
            m_effects[i].Update();
            if (m_effects[i].IsDone)
                m_effects.RemoveAt(i);
        }
    }

    /// <summary>By how much the effects move a point.</summary>
    public Vector3 Apply(Vector3 point, float seed)
    {
        var sum = Vector3.Zero;
        foreach (var effect in m_effects)
            sum += effect.Apply(point, seed);
        return sum;
    }
}
