namespace Zorth.Rules.Tables;

/// <summary>The price in hard currency for skipping so many hours of waiting.</summary>
public sealed partial class TimeToHCRow : BaseRow
{
    public int Hours;
    public int HC;
}
