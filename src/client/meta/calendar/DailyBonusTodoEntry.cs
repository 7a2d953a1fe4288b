/*
 * Shows one icon for each daily win with an extra reward and marks the used ones from the left.
 * Prepare draws the state of the latest message but holds back the newest mark while was_active is
 * set. AnimateProgress then adds that mark and clears the flag, so it must run after Prepare.
 */
using System.Collections;
using Zorth.Client.Audio;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;

namespace Zorth.Client.Meta.Calendars;

/// <summary>An entry in the harbour's list for the first wins of the day, which have an extra reward. Used ones have a check mark, which appears with an animation.</summary>
public sealed class DailyBonusTodoEntry : TodoEntry
{
    private static readonly Colour s_used = new(1, 1, 1, 90 / 255f);

    [Bound] private List<Image> m_doneIcons = [];
    [Bound] private List<SceneObject> m_checkMarks = [];
    [Bound] private CountdownTimer m_timer = null!;
    private DailyBonusState m_msg = null!;

    public static DailyBonusTodoEntry Create(DailyBonusState message)
    {
        var entry = Content.Load<SceneObject>(nameof(DailyBonusTodoEntry))!.CopyDetached().Require<DailyBonusTodoEntry>();
        entry.Init(message);
        return entry;
    }

    public void Init(DailyBonusState message) => (m_msg, Priority) = (message, 10);

    public override void Prepare()
    {
        m_timer.TargetFrame = m_msg.reset_at;
        // With 3 icons and 1 win available, 2 are used; if was_active is set, only the first is
        // marked here and the second waits for the animation.
        var used = m_doneIcons.Count - (int)m_msg.num_available;
        if (used > 0 && m_msg.was_active)
            used--;
        for (var i = 0; i < m_doneIcons.Count; i++)
            Show(i, i < used);
    }

    private void Show(int icon, bool isUsed)
    {
        m_doneIcons[icon].Colour = isUsed ? s_used : Colour.White;
        m_checkMarks[icon].Active = isUsed;
    }

    public override IEnumerator AnimateProgress()
    {
        if (m_msg.num_available >= m_doneIcons.Count || !m_msg.was_active)
            yield break;
        yield return Wait.Seconds(0.5f);
        // Clearing the flag in the stored message keeps the animation from repeating and lets the
        // next Prepare draw the mark itself.
        m_msg.was_active = false;
        AudioPlayerWrapper.PostEvent(AudioSettings.Instance?.ResultsStarsEvents?.ElementAtOrDefault(2));
        Show(m_doneIcons.Count - 1 - (int)m_msg.num_available, true);
    }
}
