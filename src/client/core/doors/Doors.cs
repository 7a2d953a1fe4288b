using System.Reflection;
using Zorth.Engine;

namespace Zorth;

/// <summary>Calls methods of other features by the names that <see cref="DoorAttribute"/> gives them, so that features needn't know each other's classes.</summary>
public static class Doors
{
    private static readonly Lazy<Dictionary<string, MethodInfo>> s_doors = new(() => typeof(Doors).Assembly.GetTypes()
        .SelectMany(type => type.GetMethods(BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly))
        .Select(method => (Method: method, Door: method.GetCustomAttribute<DoorAttribute>()))
        .Where(found => found.Door != null)
        .ToDictionary(found => found.Door!.Name, found => found.Method, StringComparer.Ordinal));

    /// <summary>The names of all doors, for tests.</summary>
    public static IEnumerable<string> Names => s_doors.Value.Keys;

    public static bool Exists(string name) => s_doors.Value.ContainsKey(name);

    /// <summary>Calls the method behind a door. A name without a door is logged, and nothing happens.</summary>
    /// <param name="about">What the method is called with, if it takes a value: the item to show, for example.</param>
    public static void Open(string name, object? about = null)
    {
        if (!s_doors.Value.TryGetValue(name, out var method))
        {
            Log.Error($"There is no door \"{name}\"");
            return;
        }
        method.Invoke(null, BindingFlags.DoNotWrapExceptions, null, method.GetParameters().Length == 0 ? null : [about], null);
    }
}
