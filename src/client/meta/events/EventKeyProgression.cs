using System.Collections;
using Zorth.Client.Accounts;
using Zorth.Client.Audio;
using Zorth.Client.Items;
using Zorth.Client.Ui;
using Zorth.Engine;

namespace Zorth.Client.Meta.Events;

/// <summary>The great prize of an event, the keys that were spent towards it, and what keys buy.</summary>
public sealed class EventKeyProgression : Behaviour
{
    [Bound] private TextLocalizer m_fluff = null!;
    [Bound] private TextLocalizer m_progressTitle = null!;
    [Bound] private Image m_bigRewardIcon = null!;

    /// <summary>Lies unseen over the picture, so that a tap tells what the prize is.</summary>
    [Bound] private SceneObject m_bigReward = null!;
    [Bound] private Gauge m_bar = null!;
    [Bound] private Label m_count = null!;
    [Bound] private SceneObject m_bigRewardGlow = null!;

    /// <summary>Runs ahead of the rising bar.</summary>
    [Bound] private SceneObject m_glint = null!;
    [Bound] private SceneObject m_rewardsRoot = null!;
    [Bound] private EventKeyProgressionReward m_rewardTemplate = null!;
    private readonly List<EventKeyProgressionReward> m_rewards = [];
    private TimedEvent? m_event;
    private float m_shown;
    private Routine? m_rise;

    private uint Need => m_event!.ClientData.progression_data!.key_progression.big_reward.key_req;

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
        // A second page of an event begins as a copy of the first.
        if (m_rewards.Count == 0)
            m_rewardsRoot.DestroyChildren();
        for (var i = 0; i < Math.Max(keys.rewards.Count, m_rewards.Count); i++)
        {
            if (i == m_rewards.Count)
                m_rewards.Add(m_rewardTemplate.Object.Copy(m_rewardsRoot, $"Reward{i + 1}").Require<EventKeyProgressionReward>());
            m_rewards[i].Object.Active = i < keys.rewards.Count;
            if (i < keys.rewards.Count)
                m_rewards[i].Prepare(timedEvent, i);
        }
        m_rise?.Stop();
        if (animate && timedEvent.BigKeyRewardProgress > m_shown && IsOn)
            m_rise = StartRoutine(Rise());
        else
            Show(timedEvent.BigKeyRewardProgress);
    }

    private void Show(float progress)
    {
        m_shown = progress;
        var filled = Math.Min(progress / Need, 1);
        m_bar.Jump(filled);
        (m_glint.Rect.AnchorMin, m_glint.Rect.AnchorMax) = (new(filled, 0.5f), new(filled, 0.5f));
        m_count.Text = $"{(int)MathF.Ceiling(progress)} / {Need}";
        m_bigRewardGlow.Active = progress >= Need;
    }

    /// <summary>The more keys, the longer; but nobody waits over a second.</summary>
    private IEnumerator Rise()
    {
        yield return Wait.Seconds(0.3f);
        var (from, to) = (m_shown, (float)m_event!.BigKeyRewardProgress);
        var length = Math.Clamp(MathF.Cbrt((to - from) / Need), 0.2f, 1);
        AudioPlayerWrapper.PostEvent(AudioSettings.Instance?.ResultsScoreCounterEvent);
        try
        {
            for (var t = 0f; t < length; t += GameTime.Delta)
            {
                Show(from + (to - from) * t / length);
                m_glint.Active = m_shown < Need;
                yield return null;
            }
        }
        finally
        {
            m_glint.Active = false;
            AudioPlayerWrapper.PostEvent(AudioSettings.Instance?.ResultsScoreCounterEvent, SoundAction.StopAll);
        }
        Show(to);
        if (from < Need && to >= Need)
            AudioPlayerWrapper.PostEvent("ui/quests/quest_claim_reward");
    }

    public void ClaimReward() => EventController.ClaimEventBigKeyReward(m_event!);
}
