using System.Globalization;
using Zorth.Client.Items;
using Zorth.Engine;
using Zorth.Proto;

namespace Zorth.Client.Meta.Quests;

/// <summary>A reward on the bar of the weekly quests, placed at the number that it needs.</summary>
public sealed class WeeklyReward : Behaviour
{
    [Bound] private RewardLabel m_reward = null!;
    [Bound] private Label m_count = null!;
    [Bound] private SceneObject m_claimed = null!;

    /// <param name="reward">Null once it has been claimed.</param>
    public void Prepare(Reward? reward, uint count, uint maxCount)
    {
        m_reward.Prepare(reward);
        m_claimed.Active = reward == null;
        m_count.Text = count.ToString(CultureInfo.InvariantCulture);
        var share = count / (float)Math.Max(maxCount, 1);
        Object.Rect.AnchorMin = Object.Rect.AnchorMax = Object.Rect.AnchorMin with { X = share };
        // The last reward is shown larger.
        m_reward.Transform.LocalScale = System.Numerics.Vector3.One * (count == maxCount ? 1.35f : 1);
    }
}
