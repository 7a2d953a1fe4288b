using System.Collections.Concurrent;
using System.Runtime.CompilerServices;

namespace Zorth.Engine;

/// <summary>Creates the meshes of models; each is shared by all renderers that draw it.</summary>
public static class ModelMeshes
{
    private static readonly ConcurrentDictionary<(string, ModelLevel), Lazy<Mesh?>> s_known = new();

    private static readonly ConditionalWeakTable<ModelMesh, Mesh> s_shapes = [];

    /// <summary>A mesh with only vertices and triangles: enough for shadows, and available at once, since it doesn't wait for the model's shading.</summary>
    internal static Mesh ShapeOf(ModelMesh model) =>
        s_shapes.GetValue(model, m => new Mesh { Name = m.Name, Positions = m.Positions, Triangles = m.Indices, Bounds = new Bounds(m.Min, m.Max) });

    /// <summary>The mesh of a model such as "shooter" or "shooter skin=#3D78C9". Logs an error and returns null if there is none.</summary>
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
