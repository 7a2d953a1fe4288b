/*
 * Groups the unlock rows by test and cohort so that those of one cohort are fetched together.
 * PostProcess builds the groups that GetUnlocks reads.
 */
using Zorth.Data;

namespace Zorth.Rules.Tables;

/// <summary>Features that one cohort of an A/B test unlocks at a captain level.</summary>
public sealed partial class UnlockRow : BaseRow
{
    private static Dictionary<(uint Test, char Cohort), List<UnlockRow>> s_unlocks = [];

    public uint TestID;
    public char CohortID;
    public int Level;
    public List<Unlock.Bit> Unlocks = [];
    public List<CaptainRow.ClientUnlock> ClientUnlocks = [];

    /// <summary>
    /// An unknown pair gives a new empty list, but a known one gives the stored list itself, so
    /// changing that result changes later lookups.
    /// </summary>
    public static List<UnlockRow> GetUnlocks(uint testID, char cohortID) => s_unlocks.GetValueOrDefault((testID, cohortID)) ?? [];

    public static void PostProcess(DataTable<UnlockRow> table) => s_unlocks = Lookup.Group(table, row => (row.TestID, row.CohortID));
}
