using Zorth.Engine;
using Zorth.Proto;
using Vector2 = System.Numerics.Vector2;

namespace Zorth.Meta;

public sealed class DailyQuest : Behaviour
{
    /// <summary>Claims a quest that is done, as soon as there is room for its reward.</summary>
    /// <param name="from">The screen point from which the reward flies.</param>
    public static void ClaimReward(Quest quest, Vector2? from) => RewardClaim.Take(quest.reward[0], () => QuestsController.Claim(quest), from);
}
