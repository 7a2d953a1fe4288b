using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Guilds;
using Zorth.Rules.Net;
using Zorth.Rules.Tables;
using Flags = Zorth.Data.Group.GroupFlags;
using Group = Zorth.Data.Group;
using Roles = Zorth.Data.Group.MemberFlags;

namespace Zorth.Practice;

/// <summary>Lets the player search, join, found and leave guilds, and sends the player's guild.</summary>
[HubOrder(HubStep.Guilds)]
public sealed class Guilds : Feature
{
    private const int ClosedFlags = (int)(Flags.GROUP_INVITEONLY | Flags.GROUP_BYREQUEST);
    private const int MaxResults = 40;

    /// <summary>Whoever has joined so many guilds within a day has to wait.</summary>
    private const int MaxJoinsPerDay = 3;

    private DateTimeOffset m_nextCheckAt;

    private Guild? PlayersGuild => World.Guilds.PlayersGuild;

    private uint PlayerId => Account.Get<ProfileState>().UserId;

    private uint Infamy => Account.Get<ProfileState>().Infamy ?? 0;

    private GuildRequestsState State => Account.Get<GuildRequestsState>();

    private bool IsUnlocked => StaticData.IsUnlocked(Unlock.Bit.GUILDS, (int)CaptainCurve.CaptainLevel(Account.Get<ProfileState>().Xp));

    protected internal override void Start()
    {
        On<GuildSearch>(message => Send(Search((message.partial_name ?? "").Trim())));
        On<GetGuildInfo>(message =>
        {
            if (World.Guilds.Find((uint)GroupAddress.FromRepr(message.Group).Id) is { } guild && guild.Address == message.Group)
                Send(MakeInfo(guild));
            else
                Send(new GroupError { error = GroupError.Code.NO_GROUP });
        });
        On<CheckGuildNameAvailability>(message =>
        {
            var answer = new GuildNameAvailability();
            if (message.guild_nameSpecified)
                answer.guild_name_available = GuildRules.IsName(message.guild_name) && !IsTaken(guild => guild.Name, message.guild_name);
            if (message.guild_tagSpecified)
                answer.guild_tag_available = GuildRules.IsTag(message.guild_tag) && !IsTaken(guild => guild.Tag, message.guild_tag);
            if (message.guild_descriptionSpecified)
                answer.guild_description_available = GuildRules.IsDescription(message.guild_description);
            Send(answer);
        });
        On<GuildCreate>(message =>
        {
            var error = CheckFounding(message.properties);
            if (error == null && !Get<Wallet>().Pay(ResourceType.Type.SC_CREW, StaticData.GetConfigInt("GUILD_FOUNDING_FEE")))
                error = GroupError.Code.INSUFFICIENT_CURRENCY;
            if (error is { } code)
            {
                Send(new GroupError { error = code });
            }
            else
            {
                message.properties.name = message.properties.name.Trim();
                StartMembership(World.Guilds.CreateGuild(PlayerId, message.properties));
            }
            // The client has counted the fee already.
            Get<Wallet>().SendBalances();
        });
        On<JoinGroup>(message => Join(GroupAddress.FromRepr(message.Group)));
        On<RefuseInviteOrRetractJoinRequest>(message =>
        {
            if (!State.Requests.Remove((uint)GroupAddress.FromRepr(message.Group).Id))
                State.RefusedWeek = GameDates.WeekOf(UtcNow);
            SendRequests();
        });
        On<LeaveGroup>(message =>
        {
            if (message.group_type != Group.Type.Guild || PlayersGuild is not { } guild)
            {
                Send(new GroupError { error = GroupError.Code.NO_GROUP });
                return;
            }
            if ((guild.RoleOf(PlayerId) & (int)Roles.MEMBER_LEADER) != 0 && guild.MemberCount > 1)
            {
                Send(new GroupError { error = GroupError.Code.VALIDATION_FAILED });
                return;
            }
            var name = Account.Get<ProfileState>().Name;
            Get<Chats>().AddToLog(guild.Address, PlayerId, name, post => post.leave = new GroupMessage.LeaveParams { Group = guild.Address, leaver_name = name });
            Get<GuildQuests>().SettleBeforeLeaving();
            World.Guilds.Leave(PlayerId);
            Send(new LeftGroup { Group = guild.Address });
            // Another guild may ask again.
            SendRequests();
        });
    }

    /// <summary>Whether a guild has this name, or this tag: <paramref name="getText"/> says which is compared.</summary>
    private bool IsTaken(Func<Guild, string> getText, string text) => World.Guilds.All.Any(guild => string.Equals(getText(guild), text.Trim(), StringComparison.OrdinalIgnoreCase));

    /// <summary>Finds guilds by a part of their name or tag, the strongest first. Without a text, it finds all, first those that would take the player and have about the same strength.</summary>
    private GuildSearchResults Search(string text)
    {
        var found = text.Length > 0
            ? World.Guilds.All.Where(guild => guild.Name.Contains(text, StringComparison.OrdinalIgnoreCase)
                || guild.Tag.Contains(text, StringComparison.OrdinalIgnoreCase)).OrderByDescending(guild => guild.Rating)
            : World.Guilds.All.OrderBy(guild => (guild.Properties.flags & (int)Flags.GROUP_INVITEONLY) != 0 || !WouldAccept(guild)).ThenBy(StrengthGap);
        var results = new GuildSearchResults { status = GuildSearchResults.SearchStatus.STATUS_OK };
        results.guilds.AddRange(found.Take(MaxResults).Select(guild => guild.ToSearchResult()));
        return results;
    }

    /// <summary>How far a guild's average infamy is from the player's.</summary>
    private long StrengthGap(Guild guild) => Math.Abs(guild.Rating / Math.Max(guild.MemberCount, 1) - (long)Infamy);

    private bool WouldAccept(Guild guild) => guild.MemberCount < guild.Capacity && guild.Properties.minimum_infamy <= Infamy;

    /// <summary>Returns why the player can't found such a guild; null if nothing but the fee is missing.</summary>
    private GroupError.Code? CheckFounding(Group.Properties? properties)
    {
        if (PlayersGuild != null)
            return GroupError.Code.ALREADY_IN_GROUP;
        if (properties == null || !IsUnlocked || !GuildRules.AreValid(properties) || !GuildRules.IsName(properties.name) || !GuildRules.IsTag(properties.tag))
            return GroupError.Code.VALIDATION_FAILED;
        if (IsTaken(guild => guild.Name, properties.name) || IsTaken(guild => guild.Tag, properties.tag))
            return GroupError.Code.NAME_TAKEN;
        return null;
    }

    /// <summary>The guild that invites the player this week: one of about the same strength. Null if the player has a guild or has declined.</summary>
    private Guild? InvitingGuild
    {
        get
        {
            var week = GameDates.WeekOf(UtcNow);
            if (PlayersGuild != null || State.RefusedWeek == week || !IsUnlocked)
                return null;
            if (State.Invitation?.Week != week)
            {
                var candidates = World.Guilds.All.Where(guild => guild.MemberCount > 0 && WouldAccept(guild)).OrderBy(StrengthGap).Take(6).ToList();
                if (candidates.Count == 0)
                    return null;
                State.Invitation = new GuildInvitation(week, candidates[World.RandomFor("suitor", week).Next(candidates.Count)].Id, UtcNow);
            }
            return World.Guilds.Find(State.Invitation.Guild) is { } guild && WouldAccept(guild) ? guild : null;
        }
    }

    private void Join(GroupAddress address)
    {
        var guild = address.Type == Group.Type.Guild ? World.Guilds.Find((uint)address.Id) : null;
        var isInvited = guild != null && guild.Id == InvitingGuild?.Id;
        var error = PlayersGuild != null ? GroupError.Code.ALREADY_IN_GROUP
            : guild == null ? GroupError.Code.NO_GROUP
            : !IsUnlocked || !WouldAccept(guild) || !isInvited && (guild.Properties.flags & (int)Flags.GROUP_INVITEONLY) != 0 ? GroupError.Code.VALIDATION_FAILED
            : State.Requests.ContainsKey(guild.Id) ? GroupError.Code.DUPLICATE_JOIN_REQUEST
            : default(GroupError.Code?);
        if (error is { } code)
        {
            var message = new GroupError { error = code };
            if (guild?.MemberCount >= guild?.Capacity)
                message.localization_id = "GROUP_FULL";
            Send(message);
            return;
        }
        State.Joins.RemoveAll(join => join < UtcNow.AddDays(-1));
        if (State.Joins.Count >= MaxJoinsPerDay)
        {
            Send(new GuildJoinThrottled { title_loc = "", body_loc = "", next_loc = "", next_available = State.Joins[0].AddDays(1).ToUnixTimeSeconds() });
            // Ends the client's request, whose answer this isn't.
            SendRequests();
            return;
        }
        if (isInvited || (guild!.Properties.flags & ClosedFlags) == 0)
        {
            JoinGuild(guild!);
            return;
        }
        State.Requests[guild.Id] = new GuildRequest(UtcNow, UtcNow.AddSeconds(Session.Random.Next(8, 40)));
        Send(MakeMessage(guild, message => message.join = MakeJoin(guild, true)));
    }

    private GroupMessage.JoinParams MakeJoin(Guild guild, bool isRequest) =>
        new() { joiner = PlayerId, Group = guild.Address, group_properties = guild.Properties, is_request = isRequest, member_info = MakeMemberInfo(guild) };

    /// <summary>Makes a message of a guild's channel for a player who isn't in the guild; it isn't stored.</summary>
    private GroupMessage MakeMessage(Guild guild, Action<GroupMessage> fill)
    {
        var message = new GroupMessage { Group = guild.Address, sender = new GroupAddress(Group.Type.Client, PlayerId).Repr, timestamp_utc = UtcNow.ToUnixTimeSeconds() };
        fill(message);
        return message;
    }

    private void JoinGuild(Guild guild)
    {
        World.Guilds.Join(PlayerId, guild);
        State.Joins.Add(UtcNow);
        // First what the members have said until now, since the channel keeps the order.
        Get<Chats>().AddSmallTalk(guild.Address);
        // Only stored, not sent: the client gets the whole guild, which has the player in it already.
        Get<Chats>().AddToLog(guild.Address, PlayerId, Account.Get<ProfileState>().Name, message => message.join = MakeJoin(guild, false), UtcNow);
        StartMembership(guild);
        Get<Chats>().ScheduleGreetings(guild.Address);
    }

    /// <summary>Sends all that the client needs when the player has joined or founded a guild, and drops the player's join requests.</summary>
    private void StartMembership(Guild guild)
    {
        Get<GuildQuests>().EnterHub();
        // Before the requests are cleared: the client must still know the one that this answers.
        SendGuild(guild);
        State.Requests.Clear();
        SendRequests();
        Get<GuildRivalry>().EnterHub();
    }

    /// <summary>Sends the invitation that the player has, and the player's own join requests.</summary>
    private void SendRequests()
    {
        var requests = new StandingGroupRequests();
        if (InvitingGuild is { } inviting)
        {
            // When it came, and not the Monday before: letters that the player has read since would make it count as read.
            var invitedAt = State.Invitation!.At ?? GameDates.StartOfWeek(State.Invitation.Week);
            requests.received_invites.Add(new StandingGroupRequests.Request { Group = inviting.Address, properties = inviting.Properties, timestamp_utc = invitedAt.ToUnixTimeSeconds() });
        }
        foreach (var (id, request) in State.Requests)
        {
            if (World.Guilds.Find(id) is { } guild)
                requests.sent_join_requests.Add(new StandingGroupRequests.Request { Group = guild.Address, properties = guild.Properties, timestamp_utc = request.Sent.ToUnixTimeSeconds() });
        }
        Send(requests);
    }

    private void SendGuild(Guild guild)
    {
        var info = MakeInfo(guild);
        // What the members have said until now belongs to the history, and doesn't count as new.
        Get<Chats>().AddSmallTalk();
        info.latest_message_sequence = Get<Chats>().LogOf(guild.Address).Last;
        info.fleet_proposals.AddRange(Get<FleetProposals>().Open);
        Send(new GroupMembership { info = info });
    }

    private GroupInfo MakeInfo(Guild guild)
    {
        var isOwn = guild.Id == PlayersGuild?.Id;
        var info = guild.ToInfo(isOwn ? MakeMemberInfo(guild) : null);
        foreach (var member in info.members.Where(member => Get<Friends>().IsBlocked(member.id)))
            member.is_blocked = true;
        info.rank = (uint)World.Guilds.All.Count(other => other.Id != guild.Id && other.Rating > info.rating) + 1;
        Get<GuildRivalry>().AddRivalryInfo(info, guild);
        if (isOwn)
            Get<GuildMembers>().AddInvitesAndRequests(info);
        return info;
    }

    /// <summary>Sends the player's guild as it stands, or that there is none.</summary>
    public void SendPlayersGuild()
    {
        if (PlayersGuild is { } guild)
            SendGuild(guild);
        else
            Send(new NoGroup { type = Group.Type.Guild });
    }

    protected internal override void EnterHub()
    {
        // The client must know the requests before it hears the answers.
        SendRequests();
        AnswerRequests();
        Get<GuildMembers>().CatchUp(false);
        SendRequests();
        SendPlayersGuild();
    }

    /// <summary>Sends the guild and the requests again: the player's level stands in the list of members, and another guild may invite the player.</summary>
    protected internal override void Refresh()
    {
        SendRequests();
        if (PlayersGuild is { } guild)
            SendGuild(guild);
    }

    protected internal override void Step()
    {
        if (!Session.IsInHarbour || !IsDue(ref m_nextCheckAt, TimeSpan.FromSeconds(1)))
            return;
        AnswerRequests();
    }

    /// <summary>Answers the player's join requests that are due; most are accepted.</summary>
    private void AnswerRequests()
    {
        foreach (var (id, request) in State.Requests.Where(request => request.Value.Answered <= UtcNow).ToArray())
        {
            var guild = PlayersGuild == null ? World.Guilds.Find(id) : null;
            var isWelcome = guild != null && WouldAccept(guild) && SeededRandom.Value(World.Seed, "request", id, GameDates.DayOf(request.Sent)) < 0.85f;
            // A refusal can only be sent while the player is in a map.
            if (guild != null && !isWelcome && !Session.IsInMap)
                continue;
            State.Requests.Remove(id);
            if (isWelcome)
                JoinGuild(guild!);
            else if (guild != null)
                Send(MakeMessage(guild, message => message.deny = new GroupMessage.DenyParams { joiner = PlayerId, denied_group = guild.Address, denied_name = Account.Get<ProfileState>().Name }));
        }
    }

    /// <summary>Makes the player's entry in a guild's list of members.</summary>
    public MemberInfo MakeMemberInfo(Guild guild)
    {
        var me = Account.Get<ProfileState>();
        return new MemberInfo
        {
            id = me.UserId,
            name = me.Name,
            flags = guild.RoleOf(me.UserId),
            country = me.Country,
            badge = me.Badge,
            infamy = me.Infamy ?? 0,
            captain_level = CaptainCurve.CaptainLevel(me.Xp),
            guild_id = guild.Id,
            guild_name = guild.Name,
            guild_tag = guild.Tag,
        };
    }
}
