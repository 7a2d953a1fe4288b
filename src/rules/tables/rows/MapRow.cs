using Zorth.Data;

namespace Zorth.Rules.Tables;

public sealed partial class MapRow : BaseRow
{
    public uint ID;

    /// <summary>The scene of the map. Its pictures have this name with "_icon" and "_Minimap" behind it.</summary>
    public string FileName = "";
    public string Name = "";
    public string? LoadingScreen;
    public MapType.Type Type;
    public bool? InArenaRotation;
    public float? MinimumRating;
    public float? MaximumRating;
    public int? LobbyOrder;
}
