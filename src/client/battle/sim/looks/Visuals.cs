using System.Numerics;
using Zorth.Engine;

namespace Zorth.Client.Battle.Sim;

/// <summary>Shows visual effects from templates, such as explosions, splashes and flashes.</summary>
public static class Visuals
{
    /// <summary>Shows an effect with its up axis along the normal, and returns it. Null, with a warning, if there is no such template.</summary>
    public static SceneObject? Show(string path, Vector3 position, Vector3 normal)
    {
        var made = Show(ResourcesCache.Load<SceneObject>(path), position, UpTo(normal));
        if (made == null)
            Log.Warning($"Effect visualization effects/{path} not found in assets!");
        return made;
    }

    public static SceneObject? Show(SceneObject? template, Vector3 position, Quaternion rotation) =>
        template?.Get<RandomizeEffect>()?.InstantiateRandom(position, rotation) ?? (template == null ? null : Place(template, position, rotation));

    internal static SceneObject Place(SceneObject template, Vector3 position, Quaternion rotation)
    {
        var made = template.CopyDetached();
        made.Transform.LocalPosition = position;
        made.Transform.LocalRotation = rotation;
        made.Active = true;
        Scenes.Add(made);
        return made;
    }

    /// <summary>The shortest rotation from the up axis to a direction.</summary>
    private static Quaternion UpTo(Vector3 normal) => normal.LengthSquared() < 1e-10f ? Quaternion.Identity : SceneExtensions.TurnUpTo(Vector3.Normalize(normal));
}
