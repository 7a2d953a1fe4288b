/*
 * Keeps an invitation bubble, a counter and a hint in step with the fleet's state. Events from the
 * fleet, the friends and the chat drive it: StatusChanged recounts and then shows or hides the
 * bubble, while ChatOpened hides both bubble and hint. The buttons act on the member in m_shown
 * and do nothing when it is null.
 */
using Zorth.Client.Social.Fleets;
using Zorth.Client.Social.Friendships;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;
using Status = Zorth.Client.Social.Fleets.FleetController.FleetStatus;

namespace Zorth.Client.Social.Chats;

/// <summary>
/// Shows an invitation to a fleet above the chat's newest message, and the number of all such invitations. Also shows a hint, until the player closes
/// it, that friends can be invited.
/// </summary>
public sealed class FleetInvitationNotification : Behaviour
{
    private const string HintDismissedKey = "Fleets.NudgeDismissed";

    [Bound] private CountBubble m_fleetInvitationCount = null!;
    [Bound] private SceneObject m_fleetInvitationBubble = null!;
    [Bound] private TextLocalizer m_text = null!;
    [Bound] private CaptainIcon m_portrait = null!;
    [Bound] private HintBubble m_nudge = null!;
    private MemberInfo? m_shown;
    private bool m_isHintShown;

    protected override void OnStart()
    {
        this.Listen(FleetController.OnFleetStatusChanged, StatusChanged);
        this.Listen(ChatUI.OnOpenChat, ChatOpened);
        // At the start there may be no friend online, so the hint gets another chance whenever one
        // appears.
        this.Listen(SocialController.OnFriendOnline, (_, _) => ShowHint());
        Count();
        ShowHint();
    }

    private void Count() => m_fleetInvitationCount.Count = FleetController.Instance?.CountWaitingInvitations() ?? 0;

    private void ShowHint()
    {
        // A missing controller gives null and counts like having no friend online.
        if (m_isHintShown || ZorthPrefs.GetInt(HintDismissedKey) != 0 || SocialController.Instance?.OnlineFriendCount() is null or 0 || FleetController.Instance?.FleetPeer != null)
            return;
        // The hint may refuse to show; only a shown one gets the handler, which Dismissed takes
        // off again.
        m_isHintShown = m_nudge.Show(true);
        if (m_isHintShown)
            m_nudge.OnDismissed += Dismissed;
    }

    private void Dismissed()
    {
        m_nudge.OnDismissed -= Dismissed;
        m_isHintShown = false;
        ZorthPrefs.SetInt(HintDismissedKey, 1);
    }

    private void Show(MemberInfo? who)
    {
        m_shown = who;
        m_fleetInvitationBubble.Active = who != null;
        if (who == null)
            return;
        if (m_isHintShown)
            m_nudge.Show(false);
        m_text.SetArguments(who.name);
        m_portrait.Prepare(who.badge);
    }

    private void StatusChanged(uint id, Status status, FleetController.RemoveReason? reason)
    {
        Count();
        // A player who is in a fleet needs no hint.
        if (m_isHintShown && FleetController.Instance?.FleetPeer != null)
            m_nudge.Show(false);
        // A newer invitation replaces the shown one. If B's replaces A's and A then withdraws, the
        // ids differ and B's stays, while the count is still updated.
        if (status == Status.INVITE_RECEIVED && ChatUI.Instance?.SelectedTab == null && FleetController.Instance?.FleetPeer == null && SocialController.Instance?.GetFriend(id) is { } friend)
            Show(friend.info);
        // The invitation was accepted, rejected or withdrawn.
        else if (status != Status.INVITE_RECEIVED && m_shown?.id == id)
            Show(null);
    }

    private void ChatOpened()
    {
        // Only hides the bubble: the invitation stays unanswered and the count is left alone.
        Show(null);
        if (m_isHintShown)
            m_nudge.Show(false);
    }

    public void Accept()
    {
        // The bubble isn't hidden here but in StatusChanged, once this member's status is no
        // longer a received invitation.
        if (m_shown != null)
            FleetController.AddFleet(m_shown.id);
    }

    public void Reject()
    {
        if (m_shown != null)
            FleetController.RemoveFleet(m_shown.id);
    }

    public void Clicked()
    {
        if (m_shown != null)
            Doors.Open("talk", m_shown);
    }
}
