/*
 * Shows a team's capture score as a percentage of the threshold, and runs an animation while that
 * team is capturing. ShowSide reads the whole state when the object is enabled and when the
 * observed team changes. Between those moments the capture events update just the part they
 * report, and those of other teams are ignored.
 */
using Zorth.Client.Battle.Combat;
using Zorth.Client.Battle.Sim;
using Zorth.Engine;
using Zorth.Rules.Match;

namespace Zorth.Client.Battle.Hud;

/// <summary>Shows which share of the required points a team has. A check mark, if there is one, replaces the number once it has all.</summary>
public sealed class StatusBarCaptureProgress : Behaviour
{
    [Bound] private bool m_playerTeam;
    [Bound] private Animator m_capturingAnimator = null!;
    [Bound] private Label m_progress = null!;
    [Bound] private SceneObject? m_checkMark;
    private uint m_team;

    protected override void OnEnable()
    {
        this.Listen(PlayedMap.OnObservedTeamChanged, ShowSide);
        ShowSide();
        this.Listen(ArenaController.OnCaptureBegin, OnCaptureBegin);
        this.Listen(ArenaController.OnCaptureEnd, OnCaptureEnd);
        this.Listen(ArenaController.OnCaptureScoreChange, OnCaptureScoreChange);
    }

    private void ShowSide()
    {
        m_team = m_playerTeam ? PlayedMap.PlayerTeam : PlayedMap.EnemyTeam;
        var progress = ArenaController.Instance?.GetCaptureProgress(m_team);
        // Without an arena controller the progress is null, which stops the animation and shows a
        // score of 0.
        m_capturingAnimator.SetBool("Run", progress?.State == ArenaController.CaptureProgressState.CAPTURING);
        Show(progress?.Score ?? 0);
    }

    private void OnCaptureBegin(uint team)
    {
        if (team == m_team)
            m_capturingAnimator.SetBool("Run", true);
    }

    private void OnCaptureEnd(uint team)
    {
        if (team == m_team)
            m_capturingAnimator.SetBool("Run", false);
    }

    private void OnCaptureScoreChange(uint team, uint score)
    {
        if (team == m_team)
            Show(score);
    }

    private void Show(uint score)
    {
        var reached = score >= PlayedMap.ArenaRules.CaptureThreshold();
        m_checkMark?.Active = reached;
        // Without a check mark the number has to stay, or a finished team would show nothing.
        m_progress.Object.Active = !reached || m_checkMark == null;
        // Rounds up to a whole percent before formatting: 1 of 300 points is 0.33, which becomes
        // 1%, so a score above zero doesn't show as 0%.
        m_progress.SetText(() => (MathF.Ceiling(score * 100f / PlayedMap.ArenaRules.CaptureThreshold()) / 100).ToString("0%", StringUtils.Culture));
    }
}
