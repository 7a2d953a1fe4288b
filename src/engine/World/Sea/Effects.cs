using System.Numerics;

namespace Zorth.Engine;

/// <summary>Creates effects such as splashes from the templates in content/templates/effects.</summary>
public static class Effects
{
    /// <summary>Adds an effect to the scene; it is destroyed when its particles have ended. Logs an error and returns null if there is no effect with this name.</summary>
    public static SceneObject? Spawn(string name, Vector3 at, Quaternion? turn = null, SceneObject? parent = null)
    {
        if (Templates.Load("effects/" + name) is not { } template)
        {
            Log.Error($"There is no effect \"{name}\"");
            return null;
        }
        var made = template.CopyDetached();
        made.Transform.LocalPosition = at;
        if (turn is { } q)
            made.Transform.LocalRotation = q;
        made.SetParent(parent);
        made.Active = true;
        return made;
    }
}
