using System.Numerics;
using Zorth.Engine;

namespace Zorth.Client.Battle.Sim;

/// <summary>Makes its object a placeholder for a random one of several templates.</summary>
public sealed class RandomizeEffect : Component
{
    [Bound] private List<SceneObject> m_prefabs = [];

    public SceneObject InstantiateRandom(Vector3 position, Quaternion rotation)
    {
        var made = Visuals.Place(m_prefabs[Chance.Dice.Next(m_prefabs.Count)], position, rotation);
        if (made.Get<EndsWithParticles>() == null)
            made.AddComponent<EndsWithParticles>();
        return made;
    }
}
