namespace Zorth.Meta;

/// <summary>Where a player was met whom one may want to report.</summary>
public sealed record ReportContext(ulong? BattleId)
{
    public static ReportContext Battle(ulong battleId) => new(battleId);
}
