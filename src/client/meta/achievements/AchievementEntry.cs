/*
 * Fills one row of the achievements list from the tables and the status that
 * AchievementsController holds, and claims the reward shown. The list hands over an id through the
 * public Prepare; the private one redraws the row from that id and runs again when the controller
 * reports a change. Each redraw leaves the displayed tier in m_row, which ClaimReward reads when
 * the player takes the reward.
 */
using System.Globalization;
using Zorth.Client.Items;
using Zorth.Client.Platform;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Achievements;

/// <summary>A row for one achievement, with the progress to the next tier and its reward.</summary>
public sealed class AchievementEntry : Behaviour
{
    [Bound] private TextLocalizer m_name = null!;
    [Bound] private TextLocalizer m_description = null!;
    [Bound] private AchievementMedal m_medal = null!;
    [Bound] private Gauge m_progress = null!;
    [Bound] private Label m_count = null!;
    [Bound] private SceneObject m_lit = null!;
    [Bound] private SceneObject m_claimButton = null!;
    [Bound] private RewardLabel m_claimButtonReward = null!;
    [Bound] private RewardLabel m_reward = null!;
    [Bound] private SceneObject m_completed = null!;
    private uint m_id;
    private AchievementRow? m_row;

    protected override void OnEnable()
    {
        this.Listen(AchievementsController.OnChanged, Prepare);
        // A row can be enabled before it has an id, and 0 stands for that. Drawing it then would
        // store an empty status under id 0.
        if (m_id != 0)
            Prepare();
    }

    public void Prepare(uint id)
    {
        m_id = id;
        Prepare();
    }

    /// <summary>The row of an achievement's tier in the tables; null if there is none.</summary>
    public static AchievementRow? Find(uint id, uint tier) => StaticData.Achievements.FirstOrDefault(row => row.ID == id && row.Tier == tier);

    private void Prepare()
    {
        var status = AchievementsController.GetAchievementStatus(m_id);
        // Tiers are claimed one at a time, so the row shows the one after the last claimed, even
        // if higher ones are reached. With 3 tiers and 2 claimed it shows tier 3; with 3 claimed
        // there is no tier 4, next is null and the row stays at tier 3.
        var next = Find(m_id, status.Claimed + 1);
        m_row = next ?? Find(m_id, status.Claimed);
        if (m_row == null)
        {
            Log.Error($"Player has achievement which is not in data: {m_id}");
            return;
        }
        m_name.SetTextAndArguments(m_row.Name, m_row.Tier);
        m_description.SetTextAndArguments(m_row.Description, StringUtils.ToStringWithThousandSeparators(m_row.Requirement));
        m_medal.Prepare(m_row, status.Claimed);
        // Progress may exceed the requirement, so it is capped: 70 of 50 shows as 50 / 50 with a
        // full gauge. A requirement of 0 also gives a full gauge instead of a division by zero.
        var have = Math.Min(status.Progress, m_row.Requirement);
        m_progress.Jump(m_row.Requirement == 0 ? 1 : have / (float)m_row.Requirement);
        m_count.Text = $"{StringUtils.ToStringWithThousandSeparators(have)} / {StringUtils.ToStringWithThousandSeparators(m_row.Requirement)}";
        // Exactly one of claim button, plain reward and completed mark is active after this:
        // completed without a next tier, else the button if that tier is reached, else the reward.
        var canClaim = next != null && status.Claimed < status.Tier;
        m_claimButton.Active = m_lit.Active = canClaim;
        m_completed.Active = next == null;
        m_reward.Object.Active = next != null && !canClaim;
        var reward = next == null ? null : AchievementRewards.Of(next);
        m_reward.Prepare(reward);
        m_claimButtonReward.Prepare(reward);
    }

    public void ClaimReward()
    {
        // The callbacks below use this local copy, because claiming raises OnChanged, which
        // redraws the row and moves m_row to the next tier before the success is logged.
        if (m_row is not { } row || AchievementRewards.Of(row) is not { } reward)
            return;
        void Tell(bool success) => Analytics.Log("achievements_claimed", new Dictionary<string, string>
        {
            ["achievement_id"] = row.ID.ToString(CultureInfo.InvariantCulture),
            ["achievement_tier"] = row.Tier.ToString(CultureInfo.InvariantCulture),
            ["success"] = success ? "True" : "False",
        }, true);
        // Read before the claim, whose redraw can hide the button.
        var from = m_claimButtonReward.Point;
        RewardClaim.Take(reward, () =>
        {
            AchievementsController.ClaimAchievement(row.ID);
            Tell(true);
            // The dialog shows only the first reward. The others are just shown flying to their balance.
            foreach (var more in AchievementRewards.BundleOf(row)!.Resources.Skip(reward.item_idSpecified ? 0 : 1))
                EffectController.Instance?.Spawn(more.Type, from, (uint)more.Value);
        }, from, () => Tell(false));
    }
}
