using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Guilds;
using Zorth.Rules.Net;
using Zorth.Rules.Tables;
using Flags = Zorth.Data.Group.GroupFlags;
using Group = Zorth.Data.Group;
using Roles = Zorth.Data.Group.MemberFlags;

namespace Zorth.Practice;

/// <summary>Which guild the player is in: searching, asking, joining, founding and leaving.</summary>
[HubOrder(HubStep.Friends)]
public sealed class Guilds : Feature
{
    private const int Closed = (int)(Flags.GROUP_INVITEONLY | Flags.GROUP_BYREQUEST);
    private const int Found = 40;

    /// <summary>Who has joined so many within a day has to wait.</summary>
    private const int JoinsADay = 3;

    private DateTimeOffset m_lookAt;

    private Guild? Own => World.Guilds.PlayersGuild;

    private uint Me => Account.Get<ProfileState>().UserId;

    private uint Infamy => Account.Get<ProfileState>().Infamy ?? 0;

    private GuildRequestsState State => Account.Get<GuildRequestsState>();

    private bool IsUnlocked => StaticData.IsUnlocked(Unlock.Bit.GUILDS, (int)CaptainCurve.CaptainLevel(Account.Get<ProfileState>().Xp));

    protected internal override void Start()
    {
        On<GuildSearch>(message => Send(Search((message.partial_name ?? "").Trim())));
        On<GetGuildInfo>(message =>
        {
            if (World.Guilds.Find((uint)GroupAddress.FromRepr(message.Group).Id) is { } guild && guild.Address == message.Group)
                Send(Describe(guild));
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
            if (Refuse(message.properties) is { } error)
                Send(new GroupError { error = error });
            else
                Begin(World.Guilds.CreateGuild(Me, message.properties));
            // The client has counted the fee already.
            Get<Wallet>().SendBalances();
        });
        On<JoinGroup>(message => Join(GroupAddress.FromRepr(message.Group)));
        On<RefuseInviteOrRetractJoinRequest>(message =>
        {
            if (!State.Requests.Remove((uint)GroupAddress.FromRepr(message.Group).Id))
                State.Refused = GameDates.WeekOf(UtcNow);
            SendRequests();
        });
        On<LeaveGroup>(message =>
        {
            if (message.group_type != Group.Type.Guild || Own is not { } guild)
            {
                Send(new GroupError { error = GroupError.Code.NO_GROUP });
                return;
            }
            if ((guild.RoleOf(Me) & (int)Roles.MEMBER_LEADER) != 0 && guild.MemberCount > 1)
            {
                Send(new GroupError { error = GroupError.Code.VALIDATION_FAILED });
                return;
            }
            var name = Account.Get<ProfileState>().Name;
            Get<Chats>().Keep(guild.Address, Me, name, said => said.leave = new GroupMessage.LeaveParams { Group = guild.Address, leaver_name = name });
            Get<GuildQuests>().Leave();
            World.Guilds.Leave(Me);
            Send(new LeftGroup { Group = guild.Address });
            // Another guild may ask again.
            SendRequests();
        });
    }

    private bool IsTaken(Func<Guild, string> part, string text) => World.Guilds.All.Any(guild => string.Equals(part(guild), text.Trim(), StringComparison.OrdinalIgnoreCase));

    /// <summary>Without words: guilds that would take the player, those of about the same strength first.</summary>
    private GuildSearchResults Search(string words)
    {
        var found = words.Length > 0
            ? World.Guilds.All.Where(guild => guild.Name.Contains(words, StringComparison.OrdinalIgnoreCase)
                || guild.Tag.Contains(words, StringComparison.OrdinalIgnoreCase)).OrderByDescending(guild => guild.Rating)
            : World.Guilds.All.OrderBy(guild => (guild.Properties.flags & (int)Flags.GROUP_INVITEONLY) != 0 || !HasRoomFor(guild)).ThenBy(Distance);
        var results = new GuildSearchResults { status = GuildSearchResults.SearchStatus.STATUS_OK };
        results.guilds.AddRange(found.Take(Found).Select(guild => guild.ToSearchResult()));
        return results;
    }

    private long Distance(Guild guild) => Math.Abs(guild.Rating / Math.Max(guild.MemberCount, 1) - (long)Infamy);

    private bool HasRoomFor(Guild guild) => guild.MemberCount < guild.Capacity && guild.Properties.minimum_infamy <= Infamy;

    /// <summary>Takes the fee, or tells what stands in the way.</summary>
    private GroupError.Code? Refuse(Group.Properties? wanted)
    {
        if (Own != null)
            return GroupError.Code.ALREADY_IN_GROUP;
        if (wanted == null || !IsUnlocked || !GuildRules.AreValid(wanted) || !GuildRules.IsName(wanted.name) || !GuildRules.IsTag(wanted.tag))
            return GroupError.Code.VALIDATION_FAILED;
        wanted.name = wanted.name.Trim();
        if (IsTaken(guild => guild.Name, wanted.name) || IsTaken(guild => guild.Tag, wanted.tag))
            return GroupError.Code.NAME_TAKEN;
        return Get<Wallet>().Pay(ResourceType.Type.SC_CREW, StaticData.GetConfigInt("GUILD_FOUNDING_FEE")) ? null : GroupError.Code.INSUFFICIENT_CURRENCY;
    }

    /// <summary>A guild of about the player's strength asks once a week, as long as the player has none.</summary>
    private Guild? Suitor
    {
        get
        {
            var week = GameDates.WeekOf(UtcNow);
            if (Own != null || State.Refused == week || !IsUnlocked)
                return null;
            if (State.Suit?.Week != week)
            {
                var fitting = World.Guilds.All.Where(guild => guild.MemberCount > 0 && HasRoomFor(guild)).OrderBy(Distance).Take(6).ToList();
                if (fitting.Count == 0)
                    return null;
                State.Suit = new GuildInvitation(week, fitting[World.RandomFor("suitor", week).Next(fitting.Count)].Id);
            }
            return World.Guilds.Find(State.Suit.Guild) is { } guild && HasRoomFor(guild) ? guild : null;
        }
    }

    private void Join(GroupAddress address)
    {
        var guild = address.Type == Group.Type.Guild ? World.Guilds.Find((uint)address.Id) : null;
        var isInvited = guild != null && guild.Id == Suitor?.Id;
        var error = Own != null ? GroupError.Code.ALREADY_IN_GROUP
            : guild == null ? GroupError.Code.NO_GROUP
            : !IsUnlocked || !HasRoomFor(guild) || !isInvited && (guild.Properties.flags & (int)Flags.GROUP_INVITEONLY) != 0 ? GroupError.Code.VALIDATION_FAILED
            : State.Requests.ContainsKey(guild.Id) ? GroupError.Code.DUPLICATE_JOIN_REQUEST
            : default(GroupError.Code?);
        if (error is { } code)
        {
            var refused = new GroupError { error = code };
            if (guild?.MemberCount >= guild?.Capacity)
                refused.localization_id = "GROUP_FULL";
            Send(refused);
            return;
        }
        State.Joins.RemoveAll(join => join < UtcNow.AddDays(-1));
        if (State.Joins.Count >= JoinsADay)
        {
            Send(new GuildJoinThrottled { title_loc = "", body_loc = "", next_loc = "", next_available = State.Joins[0].AddDays(1).ToUnixTimeSeconds() });
            // Ends the client's request, whose answer this isn't.
            SendRequests();
            return;
        }
        if (isInvited || (guild!.Properties.flags & Closed) == 0)
        {
            Enter(guild!);
            return;
        }
        State.Requests[guild.Id] = new GuildRequest(UtcNow, UtcNow.AddSeconds(Session.Random.Next(8, 40)));
        Send(Said(guild, message => message.join = Ask(guild, true)));
    }

    private GroupMessage.JoinParams Ask(Guild guild, bool isRequest) =>
        new() { joiner = Me, Group = guild.Address, group_properties = guild.Properties, is_request = isRequest, member_info = MakeCard(guild) };

    /// <summary>What the player hears of a guild's channel without being in it.</summary>
    private GroupMessage Said(Guild guild, Action<GroupMessage> fill)
    {
        var message = new GroupMessage { Group = guild.Address, sender = new GroupAddress(Group.Type.Client, Me).Repr, timestamp_utc = UtcNow.ToUnixTimeSeconds() };
        fill(message);
        return message;
    }

    private void Enter(Guild guild)
    {
        World.Guilds.Join(Me, guild);
        State.Joins.Add(UtcNow);
        // What was said before stands above the news that the player has come.
        Get<Chats>().LetTalk(guild.Address);
        // The whole guild comes with the player in it: who joins is told to the others only.
        Get<Chats>().Keep(guild.Address, Me, Account.Get<ProfileState>().Name, message => message.join = Ask(guild, false), UtcNow);
        Begin(guild);
        Get<Chats>().LetGreet(guild.Address);
    }

    /// <summary>The player is in a guild from now on.</summary>
    private void Begin(Guild guild)
    {
        Get<GuildQuests>().EnterHub();
        // The client still knows of the request that this answers.
        SendGuild(guild);
        State.Requests.Clear();
        SendRequests();
        Get<GuildRivalry>().EnterHub();
    }

    private void SendRequests()
    {
        var requests = new StandingGroupRequests();
        if (Suitor is { } suitor)
        {
            var asked = GameDates.StartOfWeek(GameDates.WeekOf(UtcNow)).ToUnixTimeSeconds();
            requests.received_invites.Add(new StandingGroupRequests.Request { Group = suitor.Address, properties = suitor.Properties, timestamp_utc = asked });
        }
        foreach (var (id, letter) in State.Requests)
        {
            if (World.Guilds.Find(id) is { } guild)
                requests.sent_join_requests.Add(new StandingGroupRequests.Request { Group = guild.Address, properties = guild.Properties, timestamp_utc = letter.Sent.ToUnixTimeSeconds() });
        }
        Send(requests);
    }

    private void SendGuild(Guild guild)
    {
        var info = Describe(guild);
        // What was said before the player came is no news.
        Get<Chats>().LetTalk();
        info.latest_message_sequence = Get<Chats>().LogOf(guild.Address).Last;
        info.fleet_proposals.AddRange(Get<FleetProposals>().Open);
        Send(new GroupMembership { info = info });
    }

    private GroupInfo Describe(Guild guild)
    {
        var isOwn = guild.Id == Own?.Id;
        var info = guild.ToInfo(isOwn ? MakeCard(guild) : null);
        foreach (var member in info.members.Where(member => Get<Friends>().IsBlocked(member.id)))
            member.is_blocked = true;
        info.rank = (uint)World.Guilds.All.Count(other => other.Id != guild.Id && other.Rating > info.rating) + 1;
        Get<GuildRivalry>().Describe(info, guild);
        if (isOwn)
            Get<GuildMembers>().Describe(info);
        return info;
    }

    /// <summary>Sends the player's guild as it stands, or that there is none.</summary>
    public void SendOwn()
    {
        if (Own is { } guild)
            SendGuild(guild);
        else
            Send(new NoGroup { type = Group.Type.Guild });
    }

    protected internal override void EnterHub()
    {
        // What the guilds have answered meanwhile is about these.
        SendRequests();
        Answer();
        Get<GuildMembers>().CatchUp(false);
        SendRequests();
        SendOwn();
    }

    /// <summary>The player stands on the guild's list with another level, and another guild may ask.</summary>
    protected internal override void Refresh()
    {
        SendRequests();
        if (Own is { } guild)
            SendGuild(guild);
    }

    protected internal override void Step()
    {
        if (UtcNow < m_lookAt || !Session.IsInHarbour)
            return;
        m_lookAt = UtcNow.AddSeconds(1);
        Answer();
    }

    /// <summary>Officers read the player's requests. Most say yes.</summary>
    private void Answer()
    {
        foreach (var (id, letter) in State.Requests.Where(request => request.Value.Answered <= UtcNow).ToArray())
        {
            var guild = Own == null ? World.Guilds.Find(id) : null;
            var isWelcome = guild != null && HasRoomFor(guild) && SeededRandom.Value(World.Seed, "request", id, GameDates.DayOf(letter.Sent)) < 0.85f;
            // Who isn't there hears of a no later.
            if (guild != null && !isWelcome && !Session.IsInMap)
                continue;
            State.Requests.Remove(id);
            if (isWelcome)
                Enter(guild!);
            else if (guild != null)
                Send(Said(guild, message => message.deny = new GroupMessage.DenyParams { joiner = Me, denied_group = guild.Address, denied_name = Account.Get<ProfileState>().Name }));
        }
    }

    /// <summary>The player as others in the guild see them.</summary>
    public MemberInfo MakeCard(Guild guild)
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
