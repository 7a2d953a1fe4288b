namespace Zorth.Rules.Tables;

public sealed partial class SeasonRow : BaseRow
{
    /// <summary>The first day of 2100, as the table counts days.</summary>
    private const double LastDay = 73051;

    public double StartDate;
    public double Duration;

    /// <summary>Adds seasons after the last row of the table, each as long as that one.</summary>
    public static void PostProcess(DataTable<SeasonRow> table)
    {
        if (table.Count < 2)
            return;
        var (last, length) = (table[^1], table[^1].StartDate - table[^2].StartDate);
        for (var number = 1; length >= 1 && last.StartDate + number * length < LastDay; number++)
            table.Data.Add(new SeasonRow { StartDate = last.StartDate + number * length, Duration = last.Duration });
    }
}
