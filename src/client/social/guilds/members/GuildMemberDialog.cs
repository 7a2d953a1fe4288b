/*
 * Shows the actions that the player may take on one guild entry and runs each behind a
 * confirmation. Create fetches the dialog and hands the entry to Prepare, which works out the
 * buttons and the height from the player's and the entry's roles. The public methods all go
 * through Confirm, and the action they pass calls GroupController with the stored entry's id. The
 * rights are worked out once per Prepare, as nothing here listens for later role changes.
 */
using Zorth.Client.Battle.Sim;
using Zorth.Client.Social.Players;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;
using Roles = Zorth.Data.Group.MemberFlags;

namespace Zorth.Client.Social.Guilds;

/// <summary>Lets the player change a member's role or remove the member from the guild. For the player's own entry, lets the player leave it.</summary>
public sealed class GuildMemberDialog : MembersDialog
{
    private const float HeightWithoutButtons = 262, ButtonHeight = 150;

    [Bound] private PlayerLabel m_playerLabel = null!;
    [Bound] private ControlGroup m_promoteLeader = null!;
    [Bound] private ControlGroup m_promoteOfficer = null!;
    [Bound] private ControlGroup m_demoteOfficer = null!;
    [Bound] private ControlGroup m_kick = null!;
    [Bound] private ControlGroup m_leave = null!;

    /// <summary>Explains why a leader can't leave.</summary>
    [Bound] private SceneObject m_leadersLeaveLast = null!;
    private MemberInfo m_memberInfo = new();

    public uint UserID => m_memberInfo.id;

    public static GuildMemberDialog Create(MemberInfo entry)
    {
        var dialog = GetInstance<GuildMemberDialog>(DialogAssets.Require(nameof(GuildMemberDialog)));
        dialog.Prepare(entry);
        return dialog;
    }

    private void Prepare(MemberInfo entry)
    {
        m_memberInfo = entry;
        m_playerLabel.Prepare(entry);
        var guild = GroupController.Instance?.GuildInfo;
        var isSelf = entry.id == PlayedMap.PlayerID;
        var (isLeader, isOfficer, isOfficerToo) = (guild.IsUserLeader(PlayedMap.PlayerID), guild.IsUserOfficerOrHigher(PlayedMap.PlayerID), guild.IsUserOfficerOrHigher(entry.id));
        UIUtils.SetInteractable(m_promoteLeader, !isSelf && isLeader);
        // This and the next button exclude each other: a leader can either promote or demote
        // someone, depending on whether that member already has officer rank.
        UIUtils.SetInteractable(m_promoteOfficer, !isSelf && isLeader && !isOfficerToo);
        UIUtils.SetInteractable(m_demoteOfficer, !isSelf && isLeader && isOfficerToo);
        // A leader can remove anyone else, an officer only members below officer rank. One officer
        // therefore can't remove another, nor the leader.
        UIUtils.SetInteractable(m_kick, !isSelf && (isLeader || isOfficer && !isOfficerToo));
        // Comparing with true makes a missing controller count as not being allowed to leave.
        UIUtils.SetInteractable(m_leave, isSelf && GroupController.Instance?.CanLeaveGuild() == true);
        // For the player's own entry there is only the button to leave, for others only the rest.
        ControlGroup[] forOthers = [m_promoteLeader, m_promoteOfficer, m_demoteOfficer, m_kick];
        foreach (var action in forOthers)
            action.Object.Active = !isSelf;
        m_leave.Object.Active = isSelf;
        // Reads the state that was set on the leave button above, so it has to come after that
        // call.
        m_leadersLeaveLast.Active = isSelf && !m_leave.Interactable;
        // Others get four buttons: 262 + 4 * 150 = 862. The player's own entry gets one, 412, or
        // 562 when the explanation takes up the room of a second.
        Object.Rect.SetHeight(HeightWithoutButtons + (!isSelf ? forOthers.Length : m_leadersLeaveLast.Active ? 2 : 1) * ButtonHeight);
    }

    /// <summary>
    /// The question is the text ID of the button, and adding "ATION" gives the ID of the longer
    /// text: GUILD_KICK_CONFIRM leads to GUILD_KICK_CONFIRMATION. New callers need both texts under
    /// names that fit this pattern.
    /// </summary>
    private void Confirm(string question, string title, Action action)
    {
        var dialog = ConfirmationDialog.Create();
        dialog.SetTitle(title);
        dialog.SetText(question + "ATION", m_memberInfo.name);
        dialog.SetButtonText(question);
        dialog.SetOk(() =>
        {
            // The action runs first, while the entry is still at hand. Then the confirmation,
            // which was opened on top, is popped before this dialog.
            action();
            dialog.Pop();
            Pop();
        });
        dialog.Show();
    }

    private void SetRole(Roles role) => GroupController.SetRole(UserID, role);

    public void LeaveGuild() => Confirm("GUILD_LEAVE_CONFIRM", "MB_LEAVE_GUILD", () =>
    {
        Log.Info($"gquit {UserID}");
        GroupController.Leave();
    });

    public void Kick() => Confirm("GUILD_KICK_CONFIRM", "MB_GUILD_KICK", () =>
    {
        Log.Info($"gkick {UserID}");
        GroupController.Kick(UserID);
    });

    public void PromoteToLeader() => Confirm("GUILD_PROMOTE_LEADER_CONFIRM", "MB_GUILD_PROMOTE_LEADER", () => SetRole(Roles.MEMBER_LEADER));

    public void PromoteToOfficer() => Confirm("GUILD_PROMOTE_OFFICER_CONFIRM", "MB_GUILD_PROMOTE_OFFICER", () => SetRole(Roles.MEMBER_OFFICER));

    /// <summary>
    /// Zero sets no role flag, and an entry with neither the leader nor the officer flag is shown
    /// as a plain member.
    /// </summary>
    public void DemoteToMember() => Confirm("GUILD_DEMOTE_OFFICER_CONFIRM", "MB_GUILD_DEMOTE_OFFICER", () => SetRole(0));
}
