using System.Collections.Concurrent;
using System.Numerics;
using System.Security.Cryptography;
using System.Text;

namespace Zorth.Engine;

/// <summary>
/// Builds the models of a folder when they are first needed and keeps them. That takes some milliseconds, and longer for the shading, so use another thread
/// where a frame must not wait. Thread-safe.
/// </summary>
public sealed class ModelLibrary
{
    private static readonly Lazy<ModelLibrary> s_content = new(() => Read(Path.Combine(Content.Root, "models")));

    private readonly Dictionary<string, ModelRecipe> m_recipes = [];
    private readonly Dictionary<string, ModelPaint> m_palette = [];
    private readonly ConcurrentDictionary<(string, ModelLevel, string), Lazy<ModelMesh>> m_built = [];
    private readonly List<RecipeException> m_problems = [];

    /// <summary>The models of the game, from content/models.</summary>
    public static ModelLibrary Shared => s_content.Value;

    public IReadOnlyCollection<string> Names => m_recipes.Keys;

    /// <summary>The errors in the files. Models without errors can still be used.</summary>
    public IReadOnlyList<RecipeException> Problems => m_problems;

    public static ModelLibrary Read(string folder) =>
        new(Directory.GetFiles(folder, "*.txt").Order(StringComparer.Ordinal).Select(path => (Path.GetFileName(path), Content.ReadTextFile(path))));

    /// <summary>A checksum of all recipes, to recognise outdated pictures.</summary>
    public string Version { get; }

    public ModelLibrary(IEnumerable<(string File, string Text)> recipes)
    {
        using var hash = IncrementalHash.CreateHash(HashAlgorithmName.SHA256);
        foreach (var (file, text) in recipes)
        {
            hash.AppendData(Encoding.UTF8.GetBytes(text));
            try
            {
                foreach (var line in RecipeLine.Read(file, text))
                    Add(line);
            }
            catch (RecipeException problem)
            {
                m_problems.Add(problem);
                Log.Error(problem.Message);
            }
        }
        Version = Convert.ToHexString(hash.GetHashAndReset())[..16];
    }

    private void Add(RecipeLine line)
    {
        switch (line.Word)
        {
            case "colour":
                if (line.Values.Length != 2 || ModelScope.Rgb(line.Values[1]) is not { } rgb)
                    throw line.MakeError("expected: colour name #RRGGBB");
                m_palette[line.Values[0]] = new(rgb, line.Values[0] == "team");
                break;
            case "model":
                var recipe = new ModelRecipe(line);
                if (!m_recipes.TryAdd(recipe.Name, recipe))
                    throw line.MakeError($"a second model \"{recipe.Name}\"");
                break;
            default:
                throw line.MakeError($"neither a colour nor a model: \"{line.Word}\"");
        }
    }

    public bool Has(string name) => m_recipes.ContainsKey(name);

    /// <summary>The direction from which pictures of a model are made: degrees to port of the bow, and above it.</summary>
    public (float Turn, float Height)? ViewOf(string name) => m_recipes.GetValueOrDefault(name)?.View;

    internal bool CastsShadow(string name) => m_recipes.GetValueOrDefault(name)?.Shadowless != true;

    /// <summary>
    /// Returns a model at a level of detail. Colours are written as in recipes: "skin=#3D78C9 trim=gold".
    /// Throws a <see cref="RecipeException"/> for an unknown model or colour.
    /// </summary>
    public ModelMesh Get(string name, ModelLevel level, string colours = "") =>
        m_built.GetOrAdd((name, level, colours), _ => new(() => Build(name, level, colours))).Value;

    internal ModelBuilder.Result Parts(string name, ModelLevel level, string colours = "")
    {
        // The caller's request is read as a line of a recipe, so that errors in it are reported in the same way.
        var asked = RecipeLine.Read("(asked for)", $"use {name} {colours}")[0];
        var recipe = m_recipes.GetValueOrDefault(name) ?? throw asked.MakeError($"unknown model \"{name}\"");
        var scope = new ModelScope(m_palette).Enter(recipe, asked, asked.Options);
        return ModelBuilder.Build(recipe, scope, level, m_recipes.GetValueOrDefault);
    }

    private ModelMesh Build(string name, ModelLevel level, string colours)
    {
        var (parts, nodes, feet) = Parts(name, level, colours);
        var (min, max) = (new Vector3(float.MaxValue), new Vector3(float.MinValue));
        foreach (var part in parts)
        {
            foreach (var point in part.Points)
                (min, max) = (Vector3.Min(min, point), Vector3.Max(max, point));
        }
        var weapon = nodes.Any(n => n.Name == "Muzzle");
        var depth = new ModelShading.Depth(
            level == ModelLevel.Picture ? 0.6f * Vector3.Distance(min, max) / 2 : weapon ? 0.25f : 0.45f,
            level == ModelLevel.Far ? 0.8f : weapon ? 1 : 1.25f);
        var arrays = ModelShading.Corners(parts);
        return new()
        {
            Name = name,
            Positions = arrays.Positions,
            Normals = arrays.Normals,
            Shaded = new(() => ModelShading.Shade(arrays, depth)),
            Indices = arrays.Indices,
            Nodes = nodes,
            Waterlines = feet,
            Min = min,
            Max = max,
        };
    }
}
