using Zorth.Proto;

namespace Zorth.Scenes;

/// <summary>A ranked battle that was lost by a point.</summary>
public sealed class BattleLost : BattleResults
{
    protected override ArenaResult.Result Outcome => ArenaResult.Result.LOSS;

    protected override Data.MatchType.Type Kind => Data.MatchType.Type.RANKED;

    protected override void Play() => Hurry();
}
