/*
 * Shows the expected wait and the state of the fleet while MatchMakingView is open. The estimate
 * arrives in a server message and is then counted down locally in each frame. The fleet part is
 * worked out again whenever the fleet or a queue state changes. Both depend on IsInQueue, which
 * looks up the state for the queue that the view has chosen.
 */
using Zorth.Client.Net;
using Zorth.Client.Social.Fleets;
using Zorth.Client.Ui;
using Zorth.Engine;
using Queue = Zorth.Proto.QueueState.State;

namespace Zorth.Client.Meta.Queues;

/// <summary>Shows how long the wait for a battle will take, and whether the other player in the fleet has joined the queue.</summary>
public sealed class MatchMakingStats : Behaviour
{
    [Bound] private SceneObject m_timeEstimateGroup = null!;
    [Bound] private Label m_timeEstimate = null!;
    [Bound] private SceneObject m_jerkTipGroup = null!;
    [Bound] private SceneObject m_fleetWaitTip = null!;
    [Bound] private SceneObject m_fleetWaitingPlayerGroup = null!;
    [Bound] private TextLocalizer m_fleetWaitingPlayerText = null!;
    private float m_waitTime;

    /// <summary>
    /// Without a fleet controller this is false, since null equals no state.
    /// </summary>
    private static bool IsInQueue => FleetController.Instance?.GetQueueState(MatchMakingView.Instance?.QueueID) == Queue.IN_QUEUE;

    protected override void OnEnable()
    {
        // Hiding the estimate also makes the next message set the wait time anew.
        m_timeEstimateGroup.Active = m_jerkTipGroup.Active = false;
        this.Listen<Proto.MatchmakingStats>(OnMatchmakingStats);
        this.Listen(FleetController.OnFleetStatusChanged, (_, _, _) => ShowFleet());
        this.Listen(FleetController.OnQueueStateChanged, OnQueueStateChanged);
        ShowFleet();
    }

    private void OnQueueStateChanged(uint? eventID, Queue state, bool isOutlier)
    {
        m_jerkTipGroup.Active = isOutlier;
        ShowFleet();
    }

    /// <summary>Shows whether the fleet is complete in the queue: a battle is searched only then.</summary>
    private void ShowFleet()
    {
        var mate = FleetController.Instance?.FleetPeer;
        m_fleetWaitTip.Active = mate != null && IsInQueue;
        m_fleetWaitingPlayerGroup.Active = mate != null && !IsInQueue;
        m_fleetWaitingPlayerText.SetArguments(mate?.name);
    }

    private void OnMatchmakingStats(Proto.MatchmakingStats msg)
    {
        // Later messages don't touch a countdown that is already visible, so it doesn't jump:
        // after a first message of 40 seconds, one of 45 that comes ten seconds later leaves it at
        // 30.
        if (!m_timeEstimateGroup.Active)
            m_waitTime = msg.average_wait_time;
        m_timeEstimateGroup.Active = IsInQueue;
    }

    protected override void OnUpdate()
    {
        if (!m_timeEstimateGroup.Active)
            return;
        m_waitTime -= GameTime.Delta;
        // The wait time may run below zero, and anything that rounds to less than 1 is shown as
        // soon: 0.6 still counts as one second, 0.4 doesn't.
        var seconds = (int)MathF.Round(m_waitTime);
        m_timeEstimate.SetText(() => seconds < 1
            ? Localization.Instance.Get("MI_MATCHMAKING_SOON")
            : StringUtils.DurationToString(seconds, (int)(m_timeEstimate.Size * 0.8f), false));
    }
}
