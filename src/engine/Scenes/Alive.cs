using System.Diagnostics.CodeAnalysis;

namespace Zorth.Engine;

public static class Alive
{
    /// <summary>Whether something isn't null and, if it is an object of the scene or a component, hasn't been destroyed.</summary>
    public static bool IsAlive([NotNullWhen(true)] this object? thing) => thing switch
    {
        null => false,
        Component component => !component.Missing,
        SceneObject o => !o.Missing,
        _ => true,
    };
}
