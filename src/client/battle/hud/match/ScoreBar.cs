/*
 * Fills a bar with a team's share of the winning score, which is the kill limit if the rules have
 * one and the capture threshold otherwise. OnStart makes that choice once, and either removes the
 * bar or listens for the matching score event. ShowSide picks the team and reads its present
 * score, and later events update it. They all go through SetFill, which stores the share so that
 * Place can lay out the fill again when the rect changes.
 */
using System.Numerics;
using Zorth.Client.Battle.Combat;
using Zorth.Client.Battle.Sim;
using Zorth.Engine;
using Zorth.Rules.Match;

namespace Zorth.Client.Battle.Hud;

/// <summary>A bar for the share of the kills or points that a team needs to win. Both teams' bars grow away from the clock in the middle.</summary>
public sealed class ScoreBar : Behaviour
{
    /// <summary>The list of ships below, which moves up if there is no bar.</summary>
    [Bound] private RectTransform m_ships = null!;
    [Bound] private bool m_playerTeam;
    [Bound] private RectTransform m_background = null!;
    [Bound] private RectTransform m_fill = null!;
    [Bound] private float m_extraFill;
    [Bound] private SceneObject m_spacers = null!;
    [Bound] private SceneObject m_spacerPrefab = null!;
    private uint m_team;
    private float m_share;

    protected override void OnStart()
    {
        var rules = PlayedMap.ArenaRules;
        var killLimit = rules is { kill_limitSpecified: true } ? rules.kill_limit : 0;
        if (killLimit == 0 && !CombatHUD.CountsCapture)
        {
            m_ships.AnchoredPosition += new Vector2(0, m_background.Height);
            Object.Destroy();
            return;
        }
        if (killLimit > 0)
        {
            for (var i = 1; i < killLimit; i++)
            {
                // Limit - 1 marks cut the bar into equal parts: a limit of 4 on a width of 200
                // puts them at -50, 0 and 50.
                var spacer = m_spacerPrefab.Copy(m_spacers);
                spacer.Active = true;
                spacer.Rect.AnchoredPosition = new Vector2((i / (float)killLimit - 0.5f) * m_background.Width, 0);
            }
            this.Listen(ArenaController.OnTeamScoreChange, OnTeamScoreChange);
        }
        else
        {
            this.Listen(ArenaController.OnCaptureScoreChange, OnCaptureScoreChange);
        }
        this.Listen(PlayedMap.OnObservedTeamChanged, ShowSide);
        // The events only report changes, so the score reached so far has to be read here.
        ShowSide();
    }

    private void ShowSide()
    {
        m_team = m_playerTeam ? PlayedMap.PlayerTeam : PlayedMap.EnemyTeam;
        if (PlayedMap.ArenaRules is { kill_limit: > 0 and var killLimit })
            SetFill(PlayedMap.ArenaInfo!.teams[(int)m_team].score, killLimit);
        else
            SetFill(ArenaController.Instance?.GetCaptureProgress(m_team).Score ?? 0, PlayedMap.ArenaRules.CaptureThreshold());
    }

    private void OnTeamScoreChange(uint team, uint score)
    {
        if (team == m_team)
            SetFill(score, PlayedMap.ArenaRules!.kill_limit);
    }

    private void OnCaptureScoreChange(uint team, uint score)
    {
        if (team == m_team)
            SetFill(score, PlayedMap.ArenaRules.CaptureThreshold());
    }

    public void SetFill(uint score, uint maxScore)
    {
        // The cast avoids a whole-number division, and the cap keeps the fill inside the bar when
        // the score passes the limit or m_extraFill is added.
        m_share = Math.Min(score / (float)maxScore + m_extraFill, 1);
        Place();
    }

    protected override void OnRectChanged() => Place();

    private void Place()
    {
        var width = m_background.Width;
        m_fill.SetWidth(m_share * width);
        // Keeps one end of the fill on the bar's edge. A share of 0.25 on a width of 200 is 50
        // wide and gives x = -75, so it covers -100 to -50; the player's team gets 75 instead.
        var x = (m_share / 2 - 0.5f) * width;
        m_fill.AnchoredPosition = new Vector2(m_playerTeam ? -x : x, 0);
    }
}
