/*
 * Shows the own guild first to its leader and then to a plain member: requests and invitations
 * with their badges, the rules, what may be done to others, and leaving. Say sends messages of the
 * own guild through Tell, and Works asks whether a button of the open dialog can be pressed. What
 * the messages tell adds up in the guild's state, so the steps depend on their order. The role
 * changes halfway, when the same guild is told again without the leader's flag.
 */
using Zorth.Client.Battle.Sim;
using Zorth.Client.Social.Guilds;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Net;
using Zorth.Rules.Tables;
using Roles = Zorth.Data.Group.MemberFlags;

namespace Zorth.Scenes;

/// <summary>The own guild: members and what can be done about them, requests and rules.</summary>
public sealed class GuildMembers : GuildScene
{
    /// <summary>
    /// Membership and messages must carry the same id; what comes from another guild doesn't count
    /// here.
    /// </summary>
    private const uint Own = 101;

    /// <summary>
    /// Sets guild, sender, time and sequence before fill runs, so that the caller adds only the
    /// content and could still change the rest.
    /// </summary>
    private void Say(Action<GroupMessage> fill, uint sender = 2000)
    {
        var message = new GroupMessage { Group = AddressOf(Own), sender = new GroupAddress(Group.Type.Client, sender).Repr, timestamp_utc = 1_772_800_000, sequence = 5 };
        fill(message);
        Tell(message);
    }

    /// <summary>
    /// Tells whether a button can be pressed, not whether it is shown.
    /// </summary>
    private static bool Works(string path) => Top(path).Require<ControlGroup>().Interactable;

    protected override void Visit()
    {
        Then("the guild", () =>
        {
            Tell(new GroupMembership { info = MakeGuild(Own, 23, Roles.MEMBER_LEADER) });
            // Comes after the membership, which brings the members that it speaks of. One of the
            // two is on a map, the other on none.
            Tell(new OnlineStatus
            {
                context = OnlineStatusContext.Context.GUILD,
                online = { new OnlineEntry { user_id = 2000, map_id = StaticData.Maps[0].ID }, new OnlineEntry { user_id = 2002 } }
            });
        }, 0.3f);
        Then("open the door", () => Tap(Hub.Find("Harbour/BottomMiddleButtons/GuildButton")!), 0.4f);
        Then("somebody asks", () => Say(message =>
            message.join = new GroupMessage.JoinParams { joiner = 2040, is_request = true, Group = AddressOf(Own), group_properties = new Group.Properties(), member_info = Card(4) }), 0.3f);
        // 5000 lies far above the 5 that Say gives the own guild's messages. Taken for the own
        // guild's, it would lift the latest sequence to 5000 and fail the check below.
        Then("a guild that was left still speaks", () => Tell(new GroupMessage { Group = AddressOf(77), sequence = 5000, chat = new GroupMessage.ChatParams { text = "Hello!" } }));
        ThenSee("its lines don't count here", () => GroupController.Instance!.GuildInfo!.latest_message_sequence < 5000);
        ThenSee("the badges tell", () => Guild.Find("In/Tabs/Guild/New")!.Active && Guild.Find("In/Pages/Guild/Controls/Requests/Count")!.Active);
        Then("and somebody is invited", () =>
            Say(message => message.invite = new GroupMessage.InviteParams { invitee = 2041, Group = AddressOf(Own), group_properties = new Group.Properties(), member_info = Card(5) }));
        ThenTapIn("In/Pages/Guild/Controls/Requests");
        // The list reuses its rows, so only active ones count: the request of 2040 and the
        // invitation of 2041.
        ThenSee("both are listed", () => Top("All/List").Require<RecyclingScroll>().Entries.Count(row => row.Active) == 2);
        ThenTapTop("Close");
        // Opening the list is enough to quiet the badges; neither entry has been answered.
        ThenSee("what was seen calls no more", () => !Guild.Find("In/Tabs/Guild/New")!.Active && !Guild.Find("In/Pages/Guild/Controls/Requests/Count")!.Active);
        ThenTapIn("In/Pages/Guild/Controls/Options");
        ThenTapTop("Kinds/Choice/Request");
        ThenSee("it can be saved", () => Works("Save"));
        ThenTapTop("Save");
        // Five times 45 characters are 225, cut to 200.
        Then("a long motto", () => Say(message => message.props = new Group.Properties
        {
            description = string.Concat(Enumerable.Repeat("We sail at eight. Bring rum, stay for songs. ", 5))[..200],
        }), 0.3f);
        Then("the way out", () => GuildMemberDialog.Create(GroupController.Instance!.GuildInfo!.GetMemberOrDefault(PlayedMap.PlayerID)!).Show(), 0.4f);
        ThenSee("a leader reads why it is closed", () => !Works("Acts/Leave") && Top("Acts/Last").Active);
        ThenTapTop("Close");
        Then("roles", () => Tap(Guild.Find("In/Pages/Guild/Members/All/List")!.Require<RecyclingScroll>().Entries[1].Find("Row/Member/Options")!), 0.4f);
        // Officer is closed to one who is an officer already, and Leave belongs to the player's
        // own card.
        ThenSee("an officer can be demoted", () => Works("Acts/Demote") && Works("Acts/Leader") && Works("Acts/Kick") && !Works("Acts/Officer") && !Works("Acts/Leave"));
        ThenTapTop("Acts/Demote");
        Then("rather not", () => DialogManager.Instance!.PopAllDialogs(), 0.3f);
        // Flags of 0 take the leadership from the player, which opens the way out. The card is
        // made anew afterwards to show that.
        Then("the guild has another leader", () => Tell(new GroupMembership { info = MakeGuild(Own, 23, 0) }));
        Then("the way out", () => GuildMemberDialog.Create(GroupController.Instance!.GuildInfo!.GetMemberOrDefault(PlayedMap.PlayerID)!).Show(), 0.4f);
        ThenTapTop("Acts/Leave");
        ThenSee("what is lost with leaving is told", () => DialogManager.Instance!.TopMostDialog is ConfirmationDialog);
        // Comes while the question about leaving is still open: the member's card below it must
        // go, the question may not.
        Then("the guild is gone", () => Tell(new LeftGroup { Group = AddressOf(Own) }));
        ThenSee("its dialog goes, the question on top stays", () => DialogManager.Instance!.DialogsInStack == 1 && DialogManager.Instance.TopMostDialog is ConfirmationDialog);
        Then("back", () => DialogManager.Instance!.PopAllDialogs(), 0.3f);
        ThenSee("there is the way into another", () => Guild.Find("Out")!.Active);
    }
}
