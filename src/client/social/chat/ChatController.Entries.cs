using Zorth.Client.Accounts;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Net;
using Zorth.Client.Social.Fleets;
using Zorth.Client.Social.Guilds;
using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Net;
using Group = Zorth.Data.Group;

namespace Zorth.Client.Social.Chats;

/// <summary>
/// The part for entries that the server doesn't send as messages: friend requests, invitations, and guild members who look for a fleet. This class
/// makes a message for each, and removes it when the request is over.
/// </summary>
public sealed partial class ChatController
{
    private sealed class Numbers
    {
        /// <summary>How many entries were made in this session.</summary>
        public uint Made;
    }

    /// <summary>The messages made here, by their kind and the id of the player, lobby or guild that they are about.</summary>
    private readonly Dictionary<(string Kind, ulong Subject), GroupMessage> m_madeEntries = [];

    private void ListenToRequests()
    {
        this.Listen<StandingGroupRequests>(OnStandingGroupRequests);
        this.Listen(LobbyInvites.OnReceived, OnLobbyInviteReceived);
        this.Listen(LobbyInvites.OnRemoved, id => RemoveEntry(m_inbox, "lobby", id));
        this.Listen(GroupController.OnFleetProposalAdded, OnFleetProposalAdded);
        this.Listen(GroupController.OnFleetProposalRemoved, OnFleetProposalRemoved);
        this.Listen(FleetController.OnFleetStatusChanged, (_, _, _) => m_guildChat.UpdateLookingForFleet());
        var tasks = GuildTasks.Current;
        this.Listen(tasks.OnQuestClaimed, id => Remove(m_guildChat, m_guildChat.FindMessage(msg => msg.completion is { type: CompletionType.Type.GUILD_QUEST } done && done.quest_id == id)));
        this.Listen(tasks.OnQuestBoardClaimed, (level, epoch) =>
            Remove(m_guildChat, m_guildChat.FindMessage(msg => msg.completion is { type: CompletionType.Type.GUILD_QUEST_BOARD } done && done.level == level && done.epoch == epoch)));
        this.Listen(tasks.OnQuestBoostClaimed, (giver, isBig) => Remove(m_guildChat, m_guildChat.FindLastMessage(msg => IsShare(msg, new GroupAddress(Group.Type.Client, giver).Repr, isBig))));
    }

    private static bool IsShare(GroupMessage msg, ulong sender, bool isBig) => msg.sender == sender && msg.res_share is { quest_boostSpecified: true } share && IsBig(share) == isBig;

    private static bool IsBig(GroupMessage.ResShareParams share) => share.quest_boost == GuildQuestBoostType.Type.BIG_GUILD;

    private static void Remove(ChatWindow window, GroupMessage? msg)
    {
        if (msg != null)
            window.RemoveMessage(msg);
    }

    /// <summary>Adds an entry to a window. It replaces an earlier one about the same subject.</summary>
    private void AddEntry(ChatWindow window, string kind, ulong subject, GroupMessage entry)
    {
        RemoveEntry(window, kind, subject);
        var numbers = Account.Current.Get<Numbers>();
        // In a long session the numbers run out and start again.
        entry.sequence = ChatWindow.FirstLocalSequence + numbers.Made++ % (uint.MaxValue - ChatWindow.FirstLocalSequence + 1);
        m_madeEntries[(kind, subject)] = entry;
        window.OnMessageReceived(entry);
    }

    private void RemoveEntry(ChatWindow window, string kind, ulong subject)
    {
        if (m_madeEntries.Remove((kind, subject), out var entry) && window.FindMessage(msg => msg == entry) != null)
            window.RemoveMessage(entry);
    }

    private void CreateFriendInvite(Friend friend) => AddEntry(m_inbox, "friend", friend.info.id, new GroupMessage
    {
        historical = true,
        Group = OwnAddress.Repr,
        sender = new GroupAddress(Group.Type.Client, friend.info.id).Repr,
        friend = new GroupMessage.FriendRequestParams { user_id = friend.info.id, member_info = friend.info },
        timestamp_utc = friend.timestamp_utc,
    });

    private void OnLobbyInviteReceived(LobbyInvite invite)
    {
        var entry = new GroupMessage.LobbyInviteParams { lobby_id = invite.lobby_id, sender = invite.sender };
        if (invite.timestampSpecified)
            entry.timestamp = invite.timestamp;
        AddEntry(m_inbox, "lobby", invite.lobby_id, new GroupMessage { historical = true, Group = OwnAddress.Repr, lobby_invite = entry, timestamp_utc = invite.timestamp });
    }

    private void OnStandingGroupRequests(StandingGroupRequests msg)
    {
        // Invitations that the message no longer contains were withdrawn, or the player has joined a guild.
        foreach (var (kind, guild) in m_madeEntries.Keys.Where(made => made.Kind == "guild" && !msg.received_invites.Exists(request => request.Group == made.Subject)).ToArray())
            RemoveEntry(m_inbox, kind, guild);
        foreach (var request in msg.received_invites)
        {
            AddEntry(m_inbox, "guild", request.Group, new GroupMessage
            {
                historical = true,
                Group = OwnAddress.Repr,
                invite = new GroupMessage.InviteParams { Group = request.Group, group_properties = request.properties, invitee = PlayedMap.PlayerID },
                timestamp_utc = request.timestamp_utcSpecified ? request.timestamp_utc : Account.Current.ServerTime,
            });
        }
    }

    private void OnFleetProposalAdded(FleetProposal proposal)
    {
        if (proposal.sender == PlayedMap.PlayerID)
        {
            m_guildChat.UpdateLookingForFleet();
            return;
        }
        if (GroupController.Instance?.GuildInfo is not { } guild || guild.GetMemberOrDefault(proposal.sender) is not { } member)
            return;
        AddEntry(m_guildChat, "mate", proposal.sender, new GroupMessage
        {
            historical = true,
            Group = guild.Group,
            sender = new GroupAddress(Group.Type.Client, proposal.sender).Repr,
            sender_name = member.name,
            fleet_proposal = new GroupMessage.FleetProposalParams(),
            timestamp_utc = proposal.timestamp,
        });
    }

    private void OnFleetProposalRemoved(FleetProposal proposal)
    {
        if (proposal.sender == PlayedMap.PlayerID)
            m_guildChat.UpdateLookingForFleet();
        else
            RemoveEntry(m_guildChat, "mate", proposal.sender);
    }

    /// <summary>Removes the inbox message whose gifts the player has claimed.</summary>
    public void RemoveDonationMessage(ulong donationID) => Remove(m_inbox, m_inbox.FindMessage(msg => msg.donation?.donation_id == donationID));

    /// <summary>Removes an older message to all players with the same text: some are sent again, such as at the start of each season.</summary>
    private void RemoveOldCopy(GroupMessage msg)
    {
        static string TextOf(GroupMessage.ChatParams chat) => Localization.GetLocalisedString(chat.translations, chat.text);
        if (msg.Group == SharedInbox.Repr && msg.chat is { } chat)
            Remove(m_inbox, m_inbox.FindMessage(old => old.Group == msg.Group && old.sequence < msg.sequence && old.chat is { } oldChat && TextOf(oldChat) == TextOf(chat)));
    }

    private static bool IsHiddenInInbox(GroupMessage msg) =>
        msg.Group == OwnAddress.Repr && msg.chat == null && msg.invite is null or { is_approval: true }
        && msg.friend == null && msg.lobby_invite == null && msg.survey == null && msg.flags == null && msg.donation == null;

    /// <summary>Messages about quests and boosts are hidden once the player has claimed the rewards.</summary>
    private bool IsHiddenInGuild(GroupMessage msg)
    {
        var tasks = GuildTasks.Current;
        if (msg.completion is { } done)
            return done.type == CompletionType.Type.GUILD_QUEST ? !tasks.IsQuestUnclaimed(done.quest_id) : !tasks.HasBoard(done.level, done.epoch);
        if (msg.res_share is not { quest_boostSpecified: true } share)
            return msg.props != null;
        if (GroupAddress.FromRepr(msg.sender).GetUserIdIfUser() is not { } giver || giver == PlayedMap.PlayerID)
            return true;
        var newer = m_guildChat.CountMessages(other => IsShare(other, msg.sender, IsBig(share)) && other.sequence > msg.sequence);
        return newer >= tasks.CountClaimableBoosts(giver, IsBig(share));
    }
}
