using System.Reflection;
using Zorth.Engine;

namespace Zorth;

/// <summary>The ways from one feature into another. Who opens a door needs to know its name only, not who stands behind it.</summary>
public static class Doors
{
    private static readonly Lazy<Dictionary<string, MethodInfo>> s_doors = new(() => typeof(Doors).Assembly.GetTypes()
        .SelectMany(type => type.GetMethods(BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly))
        .Select(method => (Method: method, Door: method.GetCustomAttribute<DoorAttribute>()))
        .Where(found => found.Door != null)
        .ToDictionary(found => found.Door!.Name, found => found.Method, StringComparer.Ordinal));

    /// <summary>All names, for checks.</summary>
    public static IEnumerable<string> Names => s_doors.Value.Keys;

    public static bool Exists(string name) => s_doors.Value.ContainsKey(name);

    /// <summary>Leads there, with what it is about. A door that doesn't exist is logged, and nothing happens.</summary>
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
