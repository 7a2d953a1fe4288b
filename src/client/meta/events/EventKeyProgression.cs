/*
 * Draws the key progress of an event and keeps m_shown, the value that the bar displays at the
 * moment. Prepare fills the texts, the big reward and the list of rewards, then either jumps to
 * the event's progress or starts a routine that moves there from m_shown. Both ways draw through
 * Show, which keeps bar, light, count and glow in step. Prepare must come first, as the other
 * methods rely on the stored event.
 */
using System.Collections;
using Zorth.Client.Accounts;
using Zorth.Client.Audio;
using Zorth.Client.Items;
using Zorth.Client.Ui;
using Zorth.Engine;

namespace Zorth.Client.Meta.Events;

/// <summary>Shows an event's big reward, the progress towards it, and the rewards that can be bought for keys.</summary>
public sealed class EventKeyProgression : Behaviour
{
    [Bound] private TextLocalizer m_fluff = null!;
    [Bound] private TextLocalizer m_progressTitle = null!;
    [Bound] private Image m_bigRewardIcon = null!;

    /// <summary>An invisible icon above the picture, which opens information about the reward at a click.</summary>
    [Bound] private SceneObject m_bigReward = null!;
    [Bound] private Gauge m_bar = null!;
    [Bound] private Label m_count = null!;
    [Bound] private SceneObject m_bigRewardGlow = null!;

    /// <summary>A light at the end of the bar while it fills.</summary>
    [Bound] private SceneObject m_glint = null!;
    [Bound] private SceneObject m_rewardsRoot = null!;
    [Bound] private EventKeyProgressionReward m_rewardTemplate = null!;
    private readonly List<EventKeyProgressionReward> m_rewards = [];
    private TimedEvent? m_event;
    private float m_shown;
    private Routine? m_animation;

    /// <summary>
    /// Works only for an event with key progression; EventDialog checks that before it calls
    /// Prepare.
    /// </summary>
    private uint RequiredKeys => m_event!.ClientData.progression_data!.key_progression.big_reward.key_req;

    public void Prepare(TimedEvent timedEvent, bool animate)
    {
        m_event = timedEvent;
        var keys = timedEvent.ClientData.progression_data!.key_progression;
        m_fluff.SetTextAndArguments(keys.fluff_text);
        m_progressTitle.SetTextAndArguments(keys.progress_text);
        UIUtils.SetSprite(m_bigRewardIcon, keys.big_reward_icon);
        m_bigReward.DestroyChildren();
        if (EventKeyProgressionReward.Find(keys.big_reward.bundle_id) is { } prize && BaseItemIcon.Create(prize.ID) is { } icon)
        {
            icon.DisableDragging();
            icon.ViewInfoFromClick();
            icon.FillInto(m_bigReward);
        }
        // If this object is a copy of another event's, it still has that one's rewards.
        if (m_rewards.Count == 0)
            m_rewardsRoot.DestroyChildren();
        // Runs to the larger count so that existing entries are reused. With two entries and four
        // rewards two copies are added; with three entries and two rewards the third is hidden.
        for (var i = 0; i < Math.Max(keys.rewards.Count, m_rewards.Count); i++)
        {
            if (i == m_rewards.Count)
                m_rewards.Add(m_rewardTemplate.Object.Copy(m_rewardsRoot, $"Reward{i + 1}").Require<EventKeyProgressionReward>());
            m_rewards[i].Object.Active = i < keys.rewards.Count;
            if (i < keys.rewards.Count)
                m_rewards[i].Prepare(timedEvent, i);
        }
        // Two routines at once would both write to the bar. A stopped one leaves m_shown where it
        // was, and a new animation goes on from there.
        m_animation?.Stop();
        // Only an increase is animated. A lower value, as after a change to another event, is
        // shown at once.
        if (animate && timedEvent.BigKeyRewardProgress > m_shown && IsOn)
            m_animation = StartRoutine(AnimateProgress());
        else
            Show(timedEvent.BigKeyRewardProgress);
    }

    private void Show(float progress)
    {
        m_shown = progress;
        // The bar stops at full while the count goes on: 120 of 100 keys give a full bar and "120
        // / 100".
        var filled = Math.Min(progress / RequiredKeys, 1);
        m_bar.Jump(filled);
        (m_glint.Rect.AnchorMin, m_glint.Rect.AnchorMax) = (new(filled, 0.5f), new(filled, 0.5f));
        m_count.Text = $"{(int)MathF.Ceiling(progress)} / {RequiredKeys}";
        m_bigRewardGlow.Active = progress >= RequiredKeys;
    }

    /// <summary>Fills the bar up to the current progress, within a second at most.</summary>
    private IEnumerator AnimateProgress()
    {
        yield return Wait.Seconds(0.3f);
        var (from, to) = (m_shown, (float)m_event!.BigKeyRewardProgress);
        // The cube root keeps small gains visible and large ones short: an eighth of the required
        // keys takes 0.5 seconds, a thousandth is raised from 0.1 to 0.2, and the full amount
        // takes 1.
        var length = Math.Clamp(MathF.Cbrt((to - from) / RequiredKeys), 0.2f, 1);
        AudioPlayerWrapper.PostEvent(AudioSettings.Instance?.ResultsScoreCounterEvent);
        try
        {
            for (var t = 0f; t < length; t += GameTime.Delta)
            {
                Show(from + (to - from) * t / length);
                m_glint.Active = m_shown < RequiredKeys;
                yield return null;
            }
        }
        finally
        {
            // In a finally block so that the light and the sound also end if the routine is
            // disposed of halfway.
            m_glint.Active = false;
            AudioPlayerWrapper.PostEvent(AudioSettings.Instance?.ResultsScoreCounterEvent, SoundAction.StopAll);
        }
        // The loop ends without drawing the exact target, so it is set here.
        Show(to);
        // Plays only when this animation crosses the goal: from 90 to 105 of 100 it does, from 100
        // to 120 it doesn't.
        if (from < RequiredKeys && to >= RequiredKeys)
            AudioPlayerWrapper.PostEvent("ui/quests/quest_claim_reward");
    }

    public void ClaimReward() => EventController.ClaimEventBigKeyReward(m_event!);
}
