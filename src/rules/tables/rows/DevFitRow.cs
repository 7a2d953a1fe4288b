namespace Zorth.Rules.Tables;

/// <summary>A ship fitting for developers.</summary>
public sealed partial class DevFitRow : BaseRow
{
    public string Name = "";
    public string? Icon;
    public string? Data;
}
