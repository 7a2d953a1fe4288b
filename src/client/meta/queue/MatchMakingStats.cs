using Zorth.Engine;
using Zorth.Net;
using Zorth.Tables;

namespace Zorth.Meta;

/// <summary>How long the queue will take, as far as the server knows.</summary>
public sealed class MatchMakingStats : Behaviour
{
    [Bound] private SceneObject m_timeEstimateGroup = null!;
    [Bound] private Label m_timeEstimate = null!;
    private float m_waitTime;

    protected override void OnEnable()
    {
        m_timeEstimateGroup.Active = false;
        this.Listen<Proto.MatchmakingStats>(OnMatchmakingStats);
    }

    private void OnMatchmakingStats(Proto.MatchmakingStats msg)
    {
        if (m_timeEstimateGroup.Active)
            return;
        m_waitTime = msg.average_wait_time;
        m_timeEstimateGroup.Active = true;
    }

    protected override void OnUpdate()
    {
        if (!m_timeEstimateGroup.Active)
            return;
        m_waitTime -= GameTime.Delta;
        var seconds = (int)MathF.Round(m_waitTime);
        m_timeEstimate.Text = seconds < 1
            ? Localization.Instance.Get("MI_MATCHMAKING_SOON")!
            : StringUtils.DurationToString(seconds, (int)(m_timeEstimate.Size * 0.8f), false);
    }
}
