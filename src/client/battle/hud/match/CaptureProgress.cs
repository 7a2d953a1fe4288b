/*
 * Follows the server's capture messages: each one decides whether the group is visible, which side
 * it belongs to and how full the ring is. The colour is worked out separately in Paint, which also
 * runs when the observed team changes. While the group or the rule is visible, the late update
 * keeps the indicators off it.
 */
using System.Collections;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Net;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Client.Battle.Hud;

/// <summary>Shows how far a team has captured the point, as a ring with a percentage.</summary>
public sealed class CaptureProgress : SingletonBehaviour<CaptureProgress>
{
    private const float RuleSeconds = 5;

    /// <summary>Everything that is shown while a team is capturing the point.</summary>
    [Bound] private SceneObject m_group = null!;
    [Bound] private Image m_background = null!;
    [Bound] private Label m_text = null!;

    /// <summary>A text that explains the rule when the point is captured for the first time.</summary>
    [Bound] private SceneObject m_rule = null!;
    private uint? m_side;
    /// <summary>
    /// Not reset in OnEnable, so the explanation appears once in the life of this object.
    /// </summary>
    private bool m_wasRuleShown;

    public bool MatchEndedByCapturing { get; private set; }

    protected override void OnEnable()
    {
        this.Listen<CaptureState>(OnCaptureState);
        this.Listen<ArenaState>(OnArenaState);
        this.Listen(PlayedMap.OnObservedTeamChanged, Paint);
        m_group.Active = m_rule.Active = false;
        MatchEndedByCapturing = false;
    }

    private void OnCaptureState(CaptureState message)
    {
        // A message without scores means that nobody is capturing, and hides the group.
        m_group.Active = message.scores.Count > 0;
        if (m_group.Active && !m_wasRuleShown)
        {
            m_wasRuleShown = true;
            StartRoutine(ShowRule());
        }
        m_side = null;
        var rules = PlayedMap.ArenaRules;
        // A threshold in the arena's rules goes before the general setting.
        var requirement = rules is { capture_thresholdSpecified: true } ? rules.capture_threshold : StaticData.GetConfigUInt("CAPTURE_POINT_REQUIREMENT");
        foreach (var side in message.scores)
        {
            // Stays true once any side has reached the requirement, even if a later message has a
            // lower score. Only OnEnable clears it.
            MatchEndedByCapturing |= side.score >= requirement;
            SetProgress(side.score, requirement);
            // With several scores in one message, the last one decides the ring and the colour.
            m_side = side.team_index;
        }
        Paint();
    }

    private IEnumerator ShowRule()
    {
        m_rule.Active = true;
        yield return Wait.Seconds(RuleSeconds);
        m_rule.Active = false;
    }

    private void Paint() => m_background.Colour = m_side == PlayedMap.PlayerTeam ? ZorthColors.friendly : ZorthColors.enemy;

    public void SetProgress(uint progress, uint requirement)
    {
        m_background.Fill = requirement == 0 ? 1 : Math.Min(progress / (float)requirement, 1);
        // Integer division rounds down: 150 of 400 fills 0.375 of the ring and reads 37%.
        m_text.Text = $"{(requirement != 0 ? progress * 100 / requirement : 0)}<size=80%>%</size>";
    }

    protected override void OnLateUpdate()
    {
        // A reservation has to be made again in each frame, so this can't be done just once when
        // the group appears.
        if (m_group.Active)
            PlayerIndicators.KeepFree(Object.Rect);
        if (m_rule.Active)
            PlayerIndicators.KeepFree(m_rule.Rect);
    }

    private void OnArenaState(ArenaState message)
    {
        if (message.state == ArenaState.State.POST_BATTLE)
            m_group.Active = m_rule.Active = false;
    }
}
