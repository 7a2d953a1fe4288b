using Zorth.Client.Social.Chats;
using Zorth.Client.Social.Fleets;
using Zorth.Client.Social.Friendships;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;
using Status = Zorth.Client.Social.Fleets.FleetController.FleetStatus;

namespace Zorth.Client.Social.Profiles;

/// <summary>The buttons on a player's profile that open a private chat, invite the player to a fleet, or end that.</summary>
public sealed class CaptainCompany : Behaviour
{
    [Bound] private SceneObject m_talk = null!;
    [Bound] private SceneObject m_fleetUp = null!;
    [Bound] private SceneObject m_end = null!;
    [Bound] private TextLocalizer m_endText = null!;
    [Bound] private TextLocalizer m_refusal = null!;
    private MemberInfo? m_who;

    protected override void OnEnable()
    {
        this.Listen(FleetController.OnFleetStatusChanged, (_, _, _) => Show());
        this.Listen(SocialController.OnFriendAdded, _ => Show());
        this.Listen(SocialController.OnFriendRemoved, _ => Show());
        // Only players who are online can be invited. For a new friend that comes after the friendship.
        this.Listen(SocialController.OnFriendOnline, (_, _) => Show());
        this.Listen(SocialController.OnFriendOffline, _ => Show());
        this.Listen(SocialController.OnGuildMemberOnline, (_, _) => Show());
        this.Listen(SocialController.OnGuildMemberOffline, _ => Show());
        Show();
    }

    /// <param name="who">Null while the profile is being loaded, and on the player's own.</param>
    public void Prepare(MemberInfo? who)
    {
        m_who = who;
        Show();
    }

    private void Show()
    {
        var isKnown = m_who != null && PrivateChatWindow.IsInContact(m_who.id);
        var status = isKnown ? FleetController.Instance?.GetFleetStatus(m_who!.id).Status : null;
        m_talk.Active = isKnown && Doors.Exists("talk") && ChatController.Instance != null;
        m_end.Active = status is Status.INVITE_SENT or Status.IN_FLEET_TOGETHER;
        m_endText.TextID = status == Status.INVITE_SENT ? "MB_CANCEL" : "MB_LEAVE_FLEET";
        m_fleetUp.Active = isKnown && !m_end.Active && ChatController.Instance != null && FleetController.Instance?.FleetPeer == null && SocialController.Instance?.IsOnline(m_who!.id) == true;
        m_refusal.TextID = isKnown && !m_end.Active ? FleetController.Instance?.RefusalTextId(m_who!.id) ?? "" : "";
    }

    public void Talk() => Doors.Open("talk", m_who!);

    public void FleetUp() => FleetController.AddFleet(m_who!.id);

    public void End() => FleetController.RemoveFleet(m_who!.id);
}
