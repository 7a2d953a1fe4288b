/*
 * Shows a popup whose number runs from one gear score to another. Show builds it from a template
 * and calls Prepare; from then on OnUpdate turns m_lerpValue into the number and compares it with
 * the value of the previous update to switch the counting sound. OnDestroy stops that sound,
 * however the popup ends.
 */
using System.Globalization;
using Zorth.Client.Audio;
using Zorth.Client.Ui;
using Zorth.Engine;

namespace Zorth.Client.Items;

/// <summary>Counts from a ship's old gear score to the new one. An animation drives the count and closes the popup.</summary>
public sealed class GearScorePopup : Behaviour
{
    [Bound] private Label m_score = null!;
    [Bound] private Label m_change = null!;
    [Bound] private float m_lerpValue;
    [Bound] private float m_countingSfxThreshold = 0.0001f;
    private int m_scoreBefore = 1000;
    private int m_scoreAfter = 1100;
    private float m_oldLerpValue;
    private bool m_countingSfxPlaying;

    public static void Show(int scoreBefore, int scoreAfter)
    {
        if (Content.Load<SceneObject>("GearScorePopup") is not { } template)
            return;
        // A new change replaces the one that is being shown.
        Scenes.FindOne<GearScorePopup>()?.Close();
        var popup = template.CopyDetached();
        Scenes.Add(popup);
        popup.Require<GearScorePopup>().Prepare(scoreBefore, scoreAfter);
    }

    public void Prepare(int scoreBefore, int scoreAfter)
    {
        (m_scoreBefore, m_scoreAfter, m_oldLerpValue) = (scoreBefore, scoreAfter, 0);
        var change = scoreAfter - scoreBefore;
        // The sections are for positive, negative and zero: 100 gives "+100", -50 gives "-50" and
        // 0 gives "0", which is green like a gain.
        m_change.Text = change.ToString("+#;-#;0", CultureInfo.InvariantCulture);
        m_change.Colour = change < 0 ? ZorthColors.red : ZorthColors.green;
        LerpScore(0);
    }

    public void LerpScore(float value)
    {
        // Clamped, so that a value outside 0 to 1 cannot overshoot either score. From 1000 to
        // 1100, 0.25 gives 1025.
        var score = m_scoreBefore + Math.Clamp(value, 0, 1) * (m_scoreAfter - m_scoreBefore);
        m_score.Text = StringUtils.ToStringWithThousandSeparators((int)MathF.Round(score));
    }

    protected override void OnUpdate()
    {
        LerpScore(m_lerpValue);
        PlayCountingSound(Math.Abs(m_lerpValue - m_oldLerpValue) > m_countingSfxThreshold);
        m_oldLerpValue = m_lerpValue;
    }

    private void PlayCountingSound(bool isCounting)
    {
        // Only a change of state posts an event; otherwise a running count would start the sound
        // again at each update.
        if (isCounting == m_countingSfxPlaying)
            return;
        m_countingSfxPlaying = isCounting;
        AudioPlayerWrapper.PostEvent(AudioSettings.Instance?.ResultsScoreCounterEvent, isCounting ? SoundAction.Play : SoundAction.StopAll);
    }

    protected override void OnDestroy() => PlayCountingSound(false);

    public void Close() => Object.Destroy();
}
