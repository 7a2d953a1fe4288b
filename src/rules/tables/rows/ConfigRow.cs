namespace Zorth.Rules.Tables;

/// <summary>One value of the game's configuration.</summary>
public sealed partial class ConfigRow : BaseRow
{
    /// <summary>Keys that begin with this set the default of a player's option, whose name follows.</summary>
    public const string OptionDefault = "PREF_DEFAULT/";

    public string Key = "";
    public float? FloatVal;
    public uint? U32Val;
    public string? StringVal;
    public bool IsBoolean;
}
