using Zorth.Client.Accounts;
using Zorth.Client.Social.Fleets;
using Zorth.Client.Ui;
using Zorth.Engine;

namespace Zorth.Client.Meta.Queues;

/// <summary>Base of the entries in the battle menu. Shows if the other player in the fleet is waiting in the entry's queue.</summary>
public abstract class BattleMenuEntry : Behaviour
{
    [Bound] private SceneObject m_fleetInfo = null!;
    [Bound] private TextLocalizer m_fleetMateInfo = null!;

    /// <summary>The queue that the entry leads to; null for ranked battles.</summary>
    protected abstract uint? QueueID { get; }

    protected override void OnEnable()
    {
        this.Listen(FleetController.OnFleetStatusChanged, (_, _, _) => Refresh());
        this.Listen(FleetController.OnQueueStateChanged, (_, _, _) => Refresh());
        this.Listen(Captain.OnCaptainLevelChanged, Refresh);
        Refresh();
    }

    protected virtual void Refresh()
    {
        var fleets = FleetController.Instance;
        m_fleetMateInfo.SetArguments(fleets?.FleetPeer?.name);
        m_fleetInfo.Active = fleets is { FleetPeer: not null } && fleets.GetQueueState(QueueID) == Proto.QueueState.State.WAITING_FOR_YOU;
    }

    protected bool IsMateWaiting => m_fleetInfo.Active;
}
