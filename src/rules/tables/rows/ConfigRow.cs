namespace Zorth.Rules.Tables;

/// <summary>One value of the game's configuration.</summary>
public sealed partial class ConfigRow : BaseRow
{
    /// <summary>What stands behind this in a key is an option whose default the row sets.</summary>
    public const string OptionDefault = "PREF_DEFAULT/";

    public string Key = "";
    public float? FloatVal;
    public uint? U32Val;
    public string? StringVal;
    public bool IsBoolean;
}
