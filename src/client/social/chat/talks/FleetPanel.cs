/*
 * Derives the whole panel from the current state instead of tracking changes. The listeners ignore
 * their arguments and call Show, which reads the fleet status, contact and online state of m_who
 * afresh. Ask and End hand their requests to FleetController, and the panel follows when
 * OnFleetStatusChanged fires.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Social.Fleets;
using Zorth.Client.Social.Friendships;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;
using Status = Zorth.Client.Social.Fleets.FleetController.FleetStatus;

namespace Zorth.Client.Social.Chats;

/// <summary>Above a private chat, lets the player form a fleet with the other one: send, accept or reject an invitation. Within a fleet it shows the other's ship.</summary>
public sealed class FleetPanel : Behaviour
{
    [Bound] private SceneObject m_ask = null!;
    [Bound] private ControlGroup m_askButton = null!;
    [Bound] private SceneObject m_sent = null!;
    [Bound] private SceneObject m_received = null!;
    [Bound] private TextLocalizer m_receivedText = null!;
    [Bound] private FleetLoadout m_together = null!;
    [Bound] private SceneObject m_notice = null!;
    [Bound] private TextLocalizer m_noticeText = null!;
    /// <summary>
    /// Starts as an empty object rather than null, because OnEnable calls Show, which may happen
    /// before Prepare.
    /// </summary>
    private MemberInfo m_who = new();

    protected override void OnEnable()
    {
        this.Listen(FleetController.OnFleetStatusChanged, (_, _, _) => Show());
        this.Listen(SocialController.OnFriendOnline, (_, _) => Show());
        this.Listen(SocialController.OnGuildMemberOnline, (_, _) => Show());
        this.Listen(SocialController.OnFriendOffline, _ => Show());
        this.Listen(SocialController.OnGuildMemberOffline, _ => Show());
        Show();
    }

    public void Prepare(MemberInfo who)
    {
        m_who = who;
        m_together.Prepare(who.id);
        Show();
    }

    private void Show()
    {
        // The four views below test for different statuses, so at most one of them is visible.
        // Without contact, none is.
        var status = FleetController.Instance?.GetFleetStatus(m_who.id).Status ?? default;
        var isInContact = PrivateChatWindow.IsInContact(m_who.id);
        m_sent.Active = isInContact && status == Status.INVITE_SENT;
        m_received.Active = isInContact && status == Status.INVITE_RECEIVED;
        m_receivedText.SetArguments(m_who.name);
        m_together.Object.Active = isInContact && status is Status.IN_FLEET_TOGETHER or Status.FLEET_CREATED;
        // A removed fleet or invitation counts like none at all, so the player can ask again. The
        // view also appears if the other one sails with somebody else; the notice then tells so.
        m_ask.Active = isInContact && status is Status.UNSPECIFIED or Status.IN_FLEET_WITH_SOMEONE_ELSE or Status.FLEET_REMOVED or Status.INVITE_REMOVED;
        // Only possible if the other one is online and the player isn't in a fleet.
        UIUtils.SetInteractable(m_askButton, SocialController.Instance?.IsOnline(m_who.id) == true && FleetController.Instance?.FleetPeer == null);
        ShowNotice(isInContact && m_ask.Active);
    }

    /// <summary>
    /// Picks the reason to show beside the question, in this order: a refusal from FleetController,
    /// then the other one's fleet mate. Mate 0 or the player gives an empty text, which hides the
    /// notice. For mate 42, the text names them if KnownUserNames has 42, and otherwise only says
    /// that there is somebody.
    /// </summary>
    private void ShowNotice(bool isOpen)
    {
        m_notice.Active = false;
        if (!isOpen)
            return;
        var mate = SocialController.Instance?.GetOnlineStatus(m_who.id)?.fleet_mate ?? 0;
        var (text, name) = FleetController.Instance?.RefusalTextId(m_who.id) is { } refusal
            ? (refusal, "")
            : mate == 0 || mate == PlayedMap.PlayerID ? ("", "")
            : KnownPlayers.KnownUserNames.TryGetValue(mate, out var known) ? ("MI_FLEET_SAILS_WITH", known) : ("MI_FLEET_WITH_OTHER", "");
        m_notice.Active = text.Length > 0;
        m_noticeText.SetTextAndArguments(text, name);
    }

    public void Ask() => FleetController.AddFleet(m_who.id);

    public void End() => FleetController.RemoveFleet(m_who.id);
}
