using System.Globalization;
using Zorth.Client.Items;
using Zorth.Engine;
using Zorth.Proto;

namespace Zorth.Client.Meta.Quests;

/// <summary>What the quest of the week gives at one mark of its bar.</summary>
public sealed class WeeklyReward : Behaviour
{
    [Bound] private RewardLabel m_reward = null!;
    [Bound] private Label m_count = null!;
    [Bound] private SceneObject m_claimed = null!;

    /// <param name="reward">Null once it has been fetched.</param>
    public void Prepare(Reward? reward, uint count, uint most)
    {
        m_reward.Prepare(reward);
        m_claimed.Active = reward == null;
        m_count.Text = count.ToString(CultureInfo.InvariantCulture);
        var share = count / (float)Math.Max(most, 1);
        Object.Rect.AnchorMin = Object.Rect.AnchorMax = Object.Rect.AnchorMin with { X = share };
        // The last one is what all is about.
        m_reward.Transform.LocalScale = System.Numerics.Vector3.One * (count == most ? 1.35f : 1);
    }
}
