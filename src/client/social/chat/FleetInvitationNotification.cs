using Zorth.Client.Social.Fleets;
using Zorth.Client.Social.Friendships;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;
using Status = Zorth.Client.Social.Fleets.FleetController.FleetStatus;

namespace Zorth.Client.Social.Chats;

/// <summary>Over the line of chat: who has just asked the player to sail together, how many do, and once a hint that friends can be asked.</summary>
public sealed class FleetInvitationNotification : Behaviour
{
    private const string NudgeKey = "Fleets.NudgeDismissed";

    [Bound] private CountBubble m_fleetInvitationCount = null!;
    [Bound] private SceneObject m_fleetInvitationBubble = null!;
    [Bound] private TextLocalizer m_text = null!;
    [Bound] private CaptainIcon m_portrait = null!;
    [Bound] private HintBubble m_nudge = null!;
    private MemberInfo? m_shown;
    private bool m_isNudging;

    protected override void OnStart()
    {
        this.Listen(FleetController.OnFleetStatusChanged, StatusChanged);
        this.Listen(ChatUI.OnOpenChat, ChatOpened);
        this.Listen(SocialController.OnFriendOnline, (_, _) => Nudge());
        Count();
        Nudge();
    }

    private void Count() => m_fleetInvitationCount.Count = FleetController.Instance?.CountWaitingInvitations() ?? 0;

    private void Nudge()
    {
        if (m_isNudging || ZorthPrefs.GetInt(NudgeKey) != 0 || SocialController.Instance?.OnlineFriendCount() is null or 0 || FleetController.Instance?.FleetPeer != null)
            return;
        m_isNudging = m_nudge.Show(true);
        if (m_isNudging)
            m_nudge.OnDismissed += Dismissed;
    }

    private void Dismissed()
    {
        m_nudge.OnDismissed -= Dismissed;
        m_isNudging = false;
        ZorthPrefs.SetInt(NudgeKey, 1);
    }

    private void Show(MemberInfo? who)
    {
        m_shown = who;
        m_fleetInvitationBubble.Active = who != null;
        if (who == null)
            return;
        if (m_isNudging)
            m_nudge.Show(false);
        m_text.SetArguments(who.name);
        m_portrait.Prepare(who.badge);
    }

    private void StatusChanged(uint id, Status status, FleetController.RemoveReason? reason)
    {
        Count();
        // Who sails with somebody knows it.
        if (m_isNudging && FleetController.Instance?.FleetPeer != null)
            m_nudge.Show(false);
        if (status == Status.INVITE_RECEIVED && ChatUI.Instance?.SelectedTab == null && FleetController.Instance?.FleetPeer == null && SocialController.Instance?.GetFriend(id) is { } friend)
            Show(friend.info);
        // Whatever becomes of the invitation, it no longer waits.
        else if (status != Status.INVITE_RECEIVED && m_shown?.id == id)
            Show(null);
    }

    private void ChatOpened()
    {
        Show(null);
        if (m_isNudging)
            m_nudge.Show(false);
    }

    public void Accept()
    {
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
