using System.Diagnostics.CodeAnalysis;

namespace Zorth.Engine;

public static class Alive
{
    /// <summary>False for null and for objects and components that were destroyed; true for everything else, so that events can skip listeners that have ended.</summary>
    public static bool IsAlive([NotNullWhen(true)] this object? thing) => thing switch
    {
        null => false,
        Component component => !component.Missing,
        SceneObject o => !o.Missing,
        _ => true,
    };
}
