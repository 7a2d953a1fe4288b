/*
 * Fills a row or header from a MemberInfo and passes clicks to the handler it was given.
 * PrivateChats prepares list entries with it, and PrivateChatWindow its title. Prepare sets
 * everything, while a change of fleet status refreshes just the fleet line and the name's colour.
 */
using Zorth.Client.Battle.Sim;
using Zorth.Client.Social.Fleets;
using Zorth.Client.Social.Friendships;
using Zorth.Client.Social.Players;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;

namespace Zorth.Client.Social.Chats;

/// <summary>A row for one person in the list of private chats, and the header of an open chat: portrait, name, whether they are online or in a fleet, and the number of unread messages.</summary>
public sealed class PrivateChatButton : Behaviour
{
    [Bound] private CaptainIcon m_portrait = null!;
    [Bound] private Image m_flag = null!;
    [Bound] private Label m_name = null!;
    [Bound] private TextLocalizer m_level = null!;
    [Bound] private Label m_guild = null!;
    [Bound] private OnlineIndicator m_onlineIndicator = null!;
    /// <summary>
    /// This and the next two may be null, in which case Prepare skips them.
    /// </summary>
    [Bound] private CountBubble? m_countBubble;
    [Bound] private SceneObject? m_spacer;
    [Bound] private SceneObject? m_more;
    [Bound] private SceneObject m_fleet = null!;
    [Bound] private TextLocalizer m_fleetText = null!;
    private Action<MemberInfo>? m_clickHandler;
    private MemberInfo? m_userInfo;

    protected override void OnEnable() => this.Listen(FleetController.OnFleetStatusChanged, (userID, _, _) =>
    {
        // Before the first Prepare, m_userInfo is null and no id matches, so PrepareFleet can
        // count on having a person.
        if (userID == m_userInfo?.id)
            PrepareFleet();
    });

    /// <param name="isLastRecent">Whether a gap separates this row from the next, less recent one.</param>
    public void Prepare(MemberInfo info, int unread, bool isLastRecent, Action<MemberInfo> clicked)
    {
        (m_userInfo, m_clickHandler) = (info, clicked);
        m_portrait.Prepare(info.badge);
        ProfilePictures.Show(info.id, m_portrait.Image);
        m_flag.Sprite = Flags.Load(info.country, true);
        m_name.Text = info.name;
        m_level.SetArguments(info.captain_level);
        // A guild called "Reef" gives "· Reef"; without a guild the text is emptied, as the entry
        // may have shown somebody else before.
        m_guild.Text = info.guild_nameSpecified ? "· " + info.guild_name : "";
        m_onlineIndicator.SetOnline(SocialController.Instance?.GetOnlineStatus(info.id));
        // Whether somebody is online is shown just for friends and guild members who aren't
        // blocked.
        m_onlineIndicator.Object.Active = PrivateChatWindow.IsInContact(info.id);
        m_countBubble?.Count = unread;
        // Gives way to the number of unread messages.
        m_more?.Active = unread == 0;
        m_spacer?.Active = isLastRecent;
        PrepareFleet();
    }

    /// <summary>
    /// The player's own fleet status with this person comes first, and the reported fleet mate
    /// decides in the remaining cases. With no invitation and mate 42, the line says that they sail
    /// with another; with mate 0 or the player it is empty and hidden.
    /// </summary>
    private void PrepareFleet()
    {
        var id = m_userInfo!.id;
        var status = FleetController.Instance?.GetFleetStatus(id).Status;
        var mate = SocialController.Instance?.GetOnlineStatus(id)?.fleet_mate ?? 0;
        m_fleetText.TextID = status switch
        {
            FleetController.FleetStatus.IN_FLEET_TOGETHER => "MI_IN_FLEET_TOGETHER",
            FleetController.FleetStatus.INVITE_RECEIVED => "MI_FLEET_INVITES_YOU",
            FleetController.FleetStatus.INVITE_SENT => "MI_FLEET_INVITED",
            _ => mate != 0 && mate != PlayedMap.PlayerID ? "MI_FLEET_WITH_OTHER" : "",
        };
        m_fleet.Active = m_fleetText.TextID.Length > 0;
        // White must be set explicitly, or the name would stay green after the fleet has ended or
        // the entry has passed to another person.
        m_name.Colour = status == FleetController.FleetStatus.IN_FLEET_TOGETHER ? ZorthColors.green : Colour.White;
    }

    public void OnClick()
    {
        if (m_userInfo != null)
            m_clickHandler?.Invoke(m_userInfo);
    }
}
