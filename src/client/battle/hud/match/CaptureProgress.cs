using Zorth.Engine;
using Zorth.Net;
using Zorth.Proto;
using Zorth.Tables;
using Zorth.UI;

namespace Zorth.Battle;

/// <summary>The ring that shows how far a side has taken the point.</summary>
public sealed class CaptureProgress : SingletonBehaviour<CaptureProgress>
{
    /// <summary>All that shows while somebody takes the point.</summary>
    [Bound] private SceneObject m_group = null!;
    [Bound] private Image m_background = null!;
    [Bound] private Label m_text = null!;

    public bool IsOtherTeamCapturing { get; private set; }

    public bool MatchEndedByCapturing { get; private set; }

    protected override void OnEnable()
    {
        this.Listen<CaptureState>(OnCaptureState);
        this.Listen<ArenaState>(OnArenaState);
        m_group.Active = false;
        MatchEndedByCapturing = false;
    }

    private void OnCaptureState(CaptureState message)
    {
        m_group.Active = message.scores.Count > 0;
        IsOtherTeamCapturing = false;
        var rules = PlayedMap.ArenaRules;
        var requirement = rules is { capture_thresholdSpecified: true } ? rules.capture_threshold : StaticData.GetConfigUInt("CAPTURE_POINT_REQUIREMENT");
        foreach (var side in message.scores)
        {
            MatchEndedByCapturing |= side.score >= requirement;
            SetProgress(side.score, requirement);
            m_background.Colour = side.team_index == PlayedMap.PlayerTeam ? ZorthColors.green : ZorthColors.red;
            IsOtherTeamCapturing = side.team_index != PlayedMap.ObservedTeam;
        }
    }

    public void SetProgress(uint progress, uint requirement)
    {
        m_background.Fill = requirement == 0 ? 1 : Math.Min(progress / (float)requirement, 1);
        m_text.Text = $"{(requirement != 0 ? progress * 100 / requirement : 0)}<size=80%>%</size>";
    }

    /// <summary>Ships' names make room.</summary>
    protected override void OnLateUpdate()
    {
        if (!m_group.Active || PlayerIndicators.Instance is not { Crowd: { } crowd } signs)
            return;
        var corner = signs.Transform.ToLocal(Transform.ToWorld(new System.Numerics.Vector3(Object.Rect.Rect.Min, 0)));
        crowd.Reserve(new Rect(corner.X, corner.Y, Object.Rect.Width, Object.Rect.Height));
    }

    private void OnArenaState(ArenaState message)
    {
        if (message.state == ArenaState.State.POST_BATTLE)
            m_group.Active = false;
    }
}
