using Zorth.Proto;

namespace Zorth.Scenes;

/// <summary>Everybody against everybody: one table, and a place in place of a score.</summary>
public sealed class FreeForAllResults : BattleResults
{
    protected override ArenaResult.Result Outcome => ArenaResult.Result.VICTORY;

    protected override Data.MatchType.Type Kind => Data.MatchType.Type.FFA;

    protected override void Play() => Hurry();
}
