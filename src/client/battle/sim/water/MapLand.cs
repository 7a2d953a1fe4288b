using Zorth.Engine;

namespace Zorth.Battle;

/// <summary>The land, sky and buoys of the map that the server named.</summary>
public sealed class MapLand : MapWorld
{
    protected override MapFile? Load(string name) =>
        MapFiles.Load(name != "" ? name : InstanceController.MapData?.FileName ?? Engine.Scenes.ActiveName);
}
