using Zorth.Client.Ui;
using Zorth.Engine;

namespace Zorth.Client.Social.Fleets;

/// <summary>Shows above the battle button that the other player in the fleet waits in a queue.</summary>
public sealed class FleetQueueNotification : Behaviour
{
    [Bound] private SceneObject m_hintBubble = null!;
    [Bound] private TextLocalizer m_text = null!;
    [Bound] private CaptainIcon m_portrait = null!;

    /// <summary>Whether another hint was shown in its place in the last frame.</summary>
    [Bound] private SceneObject? m_instead;
    private bool m_wasReplaced;

    private bool IsReplaced => m_instead is { Active: true };

    protected override void OnEnable()
    {
        this.Listen(FleetController.OnQueueStateChanged, (_, _, _) => Show());
        this.Listen(FleetController.OnFleetStatusChanged, (_, _, _) => Show());
        Show();
    }

    protected override void OnUpdate()
    {
        if (IsReplaced != m_wasReplaced)
            Show();
    }

    private void Show()
    {
        var fleets = FleetController.Instance;
        m_wasReplaced = IsReplaced;
        m_hintBubble.Active = fleets is { FleetPeer: not null } && fleets.IsFleetMateWaiting(out _) && !m_wasReplaced;
        if (!m_hintBubble.Active)
            return;
        m_text.SetArguments(fleets!.FleetPeer!.name);
        m_portrait.Prepare(fleets.FleetPeer.badge);
    }
}
