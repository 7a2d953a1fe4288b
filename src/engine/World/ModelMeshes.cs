using System.Collections.Concurrent;

namespace Zorth.Engine;

/// <summary>Meshes of model recipes, shared by all who draw them.</summary>
public static class ModelMeshes
{
    private static readonly ConcurrentDictionary<(string, ModelLevel), Lazy<Mesh?>> s_known = new();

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
