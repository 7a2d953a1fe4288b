using System.Globalization;
using Zorth.Client.Accounts;
using Zorth.Client.Adverts;
using Zorth.Client.Battle.Sim;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Net;

namespace Zorth.Client.Social.Chats;

/// <summary>Creates the view for a message: which kind it needs depends on what the message contains.</summary>
internal static class ChatEntries
{
    private const string InboxSurvey = "placement:LevelStartInterstitial.inboxsurvey";

    /// <summary>Takes a view from the window and fills it with the message. False if the message can't be shown.</summary>
    public static bool Fill(ChatWindow window, GroupMessage msg)
    {
        var (time, sender) = (msg.timestamp_utc, GroupAddress.FromRepr(msg.sender));
        // Functions instead of texts, since the player may change the language.
        string Name() => NameOf(msg, sender);
        if (msg.chat is { } chat)
        {
            var link = chat.links.Count > 0 ? chat.links[0].url : null;
            if (link == InboxSurvey && !Ads.HaveInboxSurvey)
                return false;
            window.Take<HubChatMessage>().Prepare(sender.GetUserIdIfUser(), time, Name, () => Localization.GetLocalisedString(chat.translations, chat.text),
                msg.allow_rich_text, link, link == InboxSurvey, window.InputField, chat.sender_prefixSpecified ? chat.sender_prefix : null);
        }
        else if (msg.invite is { } own && own.invitee == PlayedMap.PlayerID && window.Group is { Type: Data.Group.Type.Client })
        {
            window.Take<GuildInvitationMessage>().Prepare(own.group_properties.name, GroupAddress.FromRepr(own.Group), time, () =>
            {
                if (window.FindMessage(kept => kept == msg) != null)
                    window.RemoveMessage(msg);
            });
        }
        else if (GuildEventOf(msg, sender) is var (text, name, user))
        {
            window.Take<SystemChatMessage>().Prepare(time, text, user, name ?? "");
        }
        else if (msg.friend is { } request)
        {
            window.Take<FriendRequestMessage>().Prepare(request.member_info, request.user_id, time);
        }
        else if (msg.lobby_invite is { } lobby)
        {
            window.Take<LobbyRequestMessage>().Prepare(lobby);
        }
        else if (msg.survey is { } survey)
        {
            window.Take<SurveyMessage>().Prepare(time, Name, () => Localization.GetLocalisedString(survey.translations, survey.text), msg.allow_rich_text, survey.survey_id);
        }
        else if (msg.battle_share is { } battle)
        {
            window.Take<ShareReplayMessage>().Prepare(NameOf(msg, sender), battle, time);
        }
        else if (msg.res_share is { quest_boostSpecified: true })
        {
            window.Take<ShareQuestBoostMessage>().Prepare(NameOf(msg, sender), time);
        }
        else if (msg.completion is { } done)
        {
            if (done.type == CompletionType.Type.GUILD_QUEST)
                window.Take<QuestCompletionMessage>().Prepare(NameOf(msg, sender), time);
            else
                window.Take<QuestBoardCompletionMessage>().Prepare(null, time);
        }
        else if (msg.fleet_proposal != null)
        {
            window.Take<LookingForFleetMessage>().Prepare(NameOf(msg, sender), sender.GetUserId(), time);
        }
        else if (msg.donation is { } donation)
        {
            window.Take<DonationMessage>().Prepare(sender.GetUserIdIfUser(), time, Name,
                () => Localization.Instance.Get(Localization.GetLocalisedString(donation.translations, donation.text ?? "")), donation.donation_id);
        }
        else
        {
            Log.Warning($"Message with sequence_id {msg.sequence} was not created");
            return false;
        }
        return true;
    }

    /// <summary>Tells what has happened among a guild's members: the id of the text that says it, and whom it is about. Null if the message is about something else.</summary>
    private static (string Text, string? Name, uint? User)? GuildEventOf(GroupMessage msg, GroupAddress sender) => msg switch
    {
        { invite: { } invite } => (invite.is_approval ? "GUILD_MSG_USER_ACCEPTED" : "GUILD_MSG_USER_INVITED", invite.invitee_name, invite.member_info.id),
        { join: { } join } => (join.is_request ? "GUILD_MSG_JOIN_REQUESTED" : "GUILD_MSG_JOINED", join.member_info.name, join.member_info.id),
        { kick: { } kick } => ("GUILD_MSG_KICKED", kick.kicked_name, kick.kicked),
        { leave: { } leave } => ("GUILD_MSG_LEFT", leave.leaver_name, sender.GetUserId()),
        { deny: { } deny } => ("GUILD_MSG_DENIED", deny.denied_name, deny.joiner),
        { flags: { } role } => ((role.flags & (int)Data.Group.MemberFlags.MEMBER_LEADER) != 0 ? "GUILD_MSG_PROMOTE_LEADER"
            : (role.flags & (int)Data.Group.MemberFlags.MEMBER_OFFICER) != 0 ? "GUILD_MSG_PROMOTE_OFFICER" : "GUILD_MSG_DEMOTE_OFFICER",
            role.user_nameSpecified ? role.user_name : KnownPlayers.KnownUserNames.GetValueOrDefault(role.user, role.user.ToString(CultureInfo.InvariantCulture)), role.user),
        _ => null,
    };

    /// <summary>The sender's name: from the message, else the known name of the player, else the address. If the sender is the game itself, the message has the id of a text.</summary>
    public static string NameOf(GroupMessage msg, GroupAddress sender) =>
        msg.sender_nameSpecified ? msg.sender == 0 ? Localization.Instance.Get(msg.sender_name) : msg.sender_name
        : sender.GetUserIdIfUser() is { } id && KnownPlayers.KnownUserNames.TryGetValue(id, out var known) ? known : sender.ToString();
}
