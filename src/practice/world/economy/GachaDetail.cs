using Zorth.Data;
using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>What a chest of the shop costs; from the same table as <see cref="GachaUIDescriptionRow"/>.</summary>
public sealed partial class GachaDetail : BaseRow
{
    public uint ID;
    public string BoxID = "";
    public int MinLevel;
    public int MaxLevel;
    public ResourceType.Type? Currency;
    public int? Cost;

    /// <summary>Seconds until the player can open another one; 0 for none.</summary>
    public int Wait;
}
