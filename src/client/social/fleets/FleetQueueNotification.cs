using Zorth.Client.Ui;
using Zorth.Engine;

namespace Zorth.Client.Social.Fleets;

/// <summary>Says over the battle button that the mate waits for the player in a queue.</summary>
public sealed class FleetQueueNotification : Behaviour
{
    [Bound] private SceneObject m_hintBubble = null!;
    [Bound] private TextLocalizer m_text = null!;
    [Bound] private CaptainIcon m_portrait = null!;

    /// <summary>While this is there, the player has other plans.</summary>
    [Bound] private SceneObject? m_instead;
    private bool m_hadPlans;

    private bool HasPlans => m_instead is { Active: true };

    protected override void OnEnable()
    {
        this.Listen(FleetController.OnQueueStateChanged, (_, _, _) => Show());
        this.Listen(FleetController.OnFleetStatusChanged, (_, _, _) => Show());
        Show();
    }

    protected override void OnUpdate()
    {
        if (HasPlans != m_hadPlans)
            Show();
    }

    private void Show()
    {
        var fleets = FleetController.Instance;
        m_hadPlans = HasPlans;
        m_hintBubble.Active = fleets is { FleetPeer: not null } && fleets.IsFleetMateWaiting(out _) && !m_hadPlans;
        if (!m_hintBubble.Active)
            return;
        m_text.SetArguments(fleets!.FleetPeer!.name);
        m_portrait.Prepare(fleets.FleetPeer.badge);
    }
}
