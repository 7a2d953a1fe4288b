using System.Numerics;

namespace Zorth.Engine;

/// <summary>Short-lived things from content/templates/effects by name.</summary>
public static class Effects
{
    /// <summary>Puts one into the world; it ends by itself when its particles have. Null (and a message in the log) if there is none.</summary>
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
