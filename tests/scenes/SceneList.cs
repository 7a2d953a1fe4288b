/*
 * Finds the concrete TestScene classes of this assembly by reflection and makes them by class
 * name, so a new scene needs no entry here, only a unique name and a public constructor without
 * parameters.
 */
namespace Zorth.Scenes;

/// <summary>All test scenes, by their class names.</summary>
internal static class SceneList
{
    private static readonly Dictionary<string, Type> s_all = typeof(SceneList).Assembly.GetTypes()
        .Where(t => t.IsAssignableTo(typeof(TestScene)) && !t.IsAbstract).OrderBy(t => t.Name, StringComparer.Ordinal).ToDictionary(t => t.Name);

    public static IEnumerable<string> Names => s_all.Keys;

    public static TestScene Make(string name) => (TestScene)Activator.CreateInstance(s_all[name])!;
}
