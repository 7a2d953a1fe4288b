using System.Reflection;
using System.Xml;
using System.Xml.Linq;

namespace Zorth.Engine;

/// <summary>Reads scenes, screens and widgets from XML files under content/templates.</summary>
public static class Templates
{
    private static readonly Lock s_lock = new();
    private static readonly Dictionary<string, XElement?> s_files = [];
    private static readonly Dictionary<string, Type> s_components = new(StringComparer.Ordinal);
    private static readonly HashSet<Assembly> s_known = [];
    private static Dictionary<string, string[]>? s_places;

    /// <summary>The folders with templates, within the content folder; tests add their own.</summary>
    public static List<string> Folders { get; } = ["templates"];

    /// <summary>Raised for every error found while building; without a listener errors are logged.</summary>
    public static event Action<TemplateProblem>? Problem;

    internal static void Report(TemplateProblem problem)
    {
        if (Problem != null)
            Problem(problem);
        else
            Log.Error($"content/templates/{problem}");
    }

    /// <summary>The component class with a name, without its namespace; null if there is none.</summary>
    public static Type? ComponentType(string name)
    {
        lock (s_lock)
        {
            if (s_components.TryGetValue(name, out var type))
                return type;
            foreach (var assembly in AppDomain.CurrentDomain.GetAssemblies())
            {
                if (assembly != typeof(Component).Assembly && !assembly.GetReferencedAssemblies().Any(a => a.Name == typeof(Component).Assembly.GetName().Name))
                    continue;
                if (!s_known.Add(assembly))
                    continue;
                foreach (var found in assembly.GetTypes().Where(t => t.IsAssignableTo(typeof(Component)) && !t.IsAbstract && !t.IsGenericTypeDefinition))
                {
                    if (!s_components.TryAdd(found.Name, found) && assembly.GetName().Name!.Contains("Tests") == false)
                        Log.Error($"Two component classes are called {found.Name}: {found.FullName} and {s_components[found.Name].FullName}");
                }
            }
            return s_components.GetValueOrDefault(name);
        }
    }

    /// <summary>Builds a template as an object that belongs to no scene, so that its components stay inactive; use copies of it. Null if there is no such file.</summary>
    internal static SceneObject? Load(string path)
    {
        if (Read(path) is not { } root)
            return null;
        return new TemplateBuilder().BuildFile(path, root);
    }

    internal static IReadOnlyList<SceneObject> BuildScene(string path)
    {
        var root = Read(path) ?? throw new FileNotFoundException($"content/templates/{path}.xml is missing or broken");
        return new TemplateBuilder().BuildScene(path, root);
    }

    /// <summary>The paths of all templates, for checks.</summary>
    public static IEnumerable<string> AllPaths() => Folders.Select(folder => Path.Combine(Content.Root, folder))
        .SelectMany(folder => Directory.EnumerateFiles(folder, "*.xml", SearchOption.AllDirectories).Select(f => Path.GetRelativePath(folder, f).Replace('\\', '/')[..^4]))
        .Order(StringComparer.Ordinal);

    /// <summary>The file of a template, or null if there is none.</summary>
    public static string? FileOf(string path) => Folders.Select(folder => Content.FileAt(folder, path + ".xml")).FirstOrDefault(file => file != null);

    /// <summary>Builds a template and returns its errors, with those that the given check finds in its components.</summary>
    public static List<TemplateProblem> Check(string path, Func<Component, string?> findFault)
    {
        var problems = new List<TemplateProblem>();
        void Take(TemplateProblem problem) => problems.Add(problem);
        Problem += Take;
        try
        {
            if (Read(path) is not { } root)
                return problems;
            var builder = new TemplateBuilder();
            if (root.Name.LocalName == "scene")
                builder.BuildScene(path, root);
            else
                builder.BuildFile(path, root);
            builder.Inspect(findFault);
        }
        finally
        {
            Problem -= Take;
        }
        return problems;
    }

    /// <summary>Finds optional fields that no template sets: bound objects, components and sprites of classes that templates use.</summary>
    public static List<string> FindUnsetParts()
    {
        static bool IsPart(Type type) => type.IsGenericType && type.GetGenericTypeDefinition() == typeof(List<>)
            ? IsPart(type.GetGenericArguments()[0])
            : type == typeof(SceneObject) || type == typeof(Sprite) || type.IsAssignableTo(typeof(Component));
        var (wanted, given) = (new HashSet<FieldInfo>(), new HashSet<FieldInfo>());
        foreach (var (element, type) in NamedComponents())
        {
            foreach (var field in TypeFacts.Of(type).Fields.Where(field => IsPart(field.Info.FieldType)))
                (element.Attribute(field.Name) == null ? wanted : given).Add(field.Info);
        }
        return [.. wanted.Except(given).Select(field => $"{field.DeclaringType!.Name}.{field.Name}").Order(StringComparer.Ordinal)];
    }

    /// <summary>For tests: the classes of all components that stand in a template.</summary>
    public static HashSet<Type> FindUsedComponents() => [.. NamedComponents().Select(named => named.Type)];

    private static IEnumerable<(XElement Element, Type Type)> NamedComponents()
    {
        foreach (var element in AllPaths().Select(Read).OfType<XElement>().SelectMany(root => root.DescendantsAndSelf()))
        {
            if (ComponentType(element.Name.LocalName) is { } type)
                yield return (element, type);
        }
    }

    /// <summary>Finds a template's path by its file name alone, so that files can move between folders. Scenes are loaded by their full path.</summary>
    private static string Find(string name)
    {
        s_places ??= AllPaths().Where(path => !path.StartsWith("scenes/", StringComparison.Ordinal))
            .GroupBy(path => path[(path.LastIndexOf('/') + 1)..], StringComparer.Ordinal)
            .ToDictionary(group => group.Key, group => group.ToArray(), StringComparer.Ordinal);
        if (!s_places.TryGetValue(name, out var paths))
            return name;
        if (paths.Length > 1)
            Report(new TemplateProblem(paths[1] + ".xml", 0, $"\"{name}\" may be any of {string.Join(", ", paths)}: name its folder too"));
        return paths[0];
    }

    internal static XElement? Read(string path)
    {
        lock (s_lock)
        {
            if (!path.Contains('/'))
                path = Find(path);
            if (s_files.TryGetValue(path, out var known))
                return known;
        }
        XElement? root = null;
        if (FileOf(path) is { } file)
        {
            try { root = Content.ReadXmlFile(file); }
            catch (XmlException e) { Report(new TemplateProblem(path + ".xml", e.LineNumber, e.Message)); }
        }
        lock (s_lock)
            return s_files[path] = root;
    }

    /// <summary>Clears the cache, so that all files are read again.</summary>
    public static void Forget()
    {
        lock (s_lock)
        {
            s_files.Clear();
            s_places = null;
        }
    }
}
