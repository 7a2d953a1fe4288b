using Zorth.Proto;

namespace Zorth.Scenes;

/// <summary>A ranked battle that was lost by a point, by a captain whose stores are full.</summary>
public sealed class BattleLost : BattleResults
{
    protected override ArenaResult.Result Outcome => ArenaResult.Result.LOSS;

    protected override Data.MatchType.Type Kind => Data.MatchType.Type.RANKED;

    protected override bool IsStoreFull => true;

    protected override void Play() => Hurry();
}
