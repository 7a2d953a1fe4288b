using System.Collections.Concurrent;
using System.Runtime.CompilerServices;

namespace Zorth.Engine;

/// <summary>Meshes of model recipes, shared by all who draw them.</summary>
public static class ModelMeshes
{
    private static readonly ConcurrentDictionary<(string, ModelLevel), Lazy<Mesh?>> s_known = new();

    private static readonly ConditionalWeakTable<ModelMesh, Mesh> s_shapes = [];

    /// <summary>Corners and triangles alone: enough for a shadow, and there at once, while shade takes long to bake.</summary>
    internal static Mesh ShapeOf(ModelMesh model) =>
        s_shapes.GetValue(model, m => new Mesh { Name = m.Name, Positions = m.Positions, Triangles = m.Indices, Bounds = new Bounds(m.Min, m.Max) });

    /// <summary>"shooter" or "shooter skin=#3D78C9"; null (and a message in the log) if there is none.</summary>
    public static Mesh? Get(string model, ModelLevel level) => s_known.GetOrAdd((model, level), _ => new Lazy<Mesh?>(() =>
    {
        var space = model.IndexOf(' ');
        try
        {
            return Mesh.From(ModelLibrary.Shared.Get(space < 0 ? model : model[..space], level, space < 0 ? "" : model[space..]));
        }
        catch (RecipeException e)
        {
            Log.Error(e.Message);
            return null;
        }
    })).Value;
}
