namespace Zorth.Rules.Tables;

public sealed partial class SeasonRow : BaseRow
{
    public double StartDate;
    public double Duration;
}
