using Zorth.Data;

namespace Zorth.Rules.Tables;

public sealed partial class MapRow : BaseRow
{
    public uint ID;

    /// <summary>The name of the map's scene. Its pictures are named like it, with "_icon" and "_Minimap" at the end.</summary>
    public string FileName = "";
    public string Name = "";
    public string? LoadingScreen;
    public MapType.Type Type;
    public bool? InArenaRotation;
    public float? MinimumRating;
    public float? MaximumRating;
    public int? LobbyOrder;
}
