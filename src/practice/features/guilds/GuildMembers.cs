using Zorth.Proto;
using Zorth.Rules.Guilds;
using Group = Zorth.Data.Group;
using Roles = Zorth.Data.Group.MemberFlags;

namespace Zorth.Practice;

/// <summary>The members of the player's guild: invitations, requests, roles and rules. Who may do what is decided here.</summary>
public sealed class GuildMembers : Feature
{
    private const int Closed = (int)(Group.GroupFlags.GROUP_INVITEONLY | Group.GroupFlags.GROUP_BYREQUEST);
    private const int Officers = (int)(Roles.MEMBER_LEADER | Roles.MEMBER_OFFICER);

    /// <summary>Nobody comes by themselves once a guild is so large; the rest is for friends.</summary>
    private const int Busy = 24;

    private const int MostAsking = 8;

    private DateTimeOffset m_lookAt;
    private bool m_isLive = true;

    /// <summary>Somebody has come or gone, so the guild has another rank.</summary>
    private bool m_hasMoved;

    private Guild? Own => World.Guilds.PlayersGuild;

    private uint Me => Account.Get<ProfileState>().UserId;

    private bool IsOfficer => Own is { } guild && (guild.RoleOf(Me) & Officers) != 0;

    private bool IsLeader => Own is { } guild && (guild.RoleOf(Me) & (int)Roles.MEMBER_LEADER) != 0;

    private GuildMemberState Book
    {
        get
        {
            var book = Account.Get<GuildMemberState>();
            if (book.Guild != (Own?.Id ?? 0))
                (book.Guild, book.Invited, book.Asking, book.SentAway, book.NextComer) = (Own?.Id ?? 0, [], [], [], UtcNow.AddSeconds(20));
            return book;
        }
    }

    protected internal override void Start()
    {
        OnRight<InviteToGroup>(message => message.group_type == Group.Type.Guild && Invite(message.user));
        OnRight<CancelGuildInvite>(message => IsOfficer && Book.Invited.Remove(message.user) && Deny(message.user));
        OnRight<DenyJoinRequest>(message => IsOfficer && Book.Asking.Remove(message.user) && Deny(message.user));
        OnRight<KickFromGroup>(message => message.group_type == Group.Type.Guild && Kick(message.user));
        OnRight<SetGroupMemberFlags>(message => message.group_type == Group.Type.Guild && SetRole(message.user, message.flags));
        OnRight<SetGuildProperties>(message => IsOfficer && Write(message.properties));
    }

    /// <summary>Hears a request; where nothing comes of it, the player is told and sees the guild as it is.</summary>
    private void OnRight<T>(Func<T, bool> handler) where T : class => On<T>(message =>
    {
        if (handler(message))
            return;
        var refused = new GroupError { error = Own == null ? GroupError.Code.NO_GROUP : GroupError.Code.VALIDATION_FAILED };
        if (typeof(T) == typeof(InviteToGroup) && Own?.MemberCount >= Own?.Capacity)
            refused.localization_id = "GROUP_FULL";
        Send(refused);
        Get<Guilds>().SendOwn();
    });

    private static bool IsMember(Guild guild, uint user) => guild.Members.Any(member => member.Id == user);

    /// <summary>Tells the guild, and so the player, what has happened.</summary>
    private void Say(uint sender, Action<GroupMessage> fill, DateTimeOffset? at = null)
    {
        var message = Get<Chats>().Keep(Own!.Address, sender, sender == Me ? Account.Get<ProfileState>().Name : World.Find(sender)?.Name ?? "", fill, at);
        if (m_isLive)
            Send(message);
    }

    private bool Invite(uint user)
    {
        if (Own is not { } guild || World.Find(user) is not { } captain || IsMember(guild, user) || Book.Invited.ContainsKey(user) || guild.MemberCount >= guild.Capacity)
            return false;
        if (Book.Asking.ContainsKey(user))
        {
            if (!IsOfficer)
                return false;
            Book.Asking.Remove(user);
            Move(user, guild.Id);
            Say(Me, message => message.invite = Letter(guild, captain, true));
            return true;
        }
        if (!IsOfficer && (guild.Properties.flags & Closed) != 0)
            return false;
        Book.SentAway.Remove(user);
        Book.Invited[user] = new GuildRequest(UtcNow, UtcNow.AddSeconds(Session.Random.Next(8, 30)));
        Say(Me, message => message.invite = Letter(guild, captain, false));
        return true;
    }

    private static GroupMessage.InviteParams Letter(Guild guild, WorldCaptain captain, bool isApproval) =>
        new() { invitee = captain.Id, invitee_name = captain.Name, Group = guild.Address, group_properties = guild.Properties, is_approval = isApproval, member_info = captain.ToMember() };

    private void Move(uint user, uint guild, DateTimeOffset? at = null)
    {
        World.Guilds.MoveCaptain(user, guild, at);
        m_hasMoved = m_isLive;
    }

    private bool Deny(uint user)
    {
        Say(Me, message => message.deny = new GroupMessage.DenyParams { joiner = user, denied_group = Own!.Address, denied_name = World.Find(user)?.Name });
        return true;
    }

    private bool Kick(uint user)
    {
        if (Own is not { } guild || !IsOfficer || !IsMember(guild, user) || !IsLeader && (guild.RoleOf(user) & Officers) != 0)
            return false;
        Move(user, 0);
        Book.SentAway.Add(user);
        Say(Me, message => message.kick = new GroupMessage.KickParams { kicked = user, Group = guild.Address, kicked_name = World.Find(user)!.Name });
        return true;
    }

    private bool SetRole(uint user, int role)
    {
        if (Own is not { } guild || !IsLeader || !IsMember(guild, user) || role is not (0 or (int)Roles.MEMBER_LEADER or (int)Roles.MEMBER_OFFICER))
            return false;
        World.Guilds.SetRole(user, (Roles)role);
        // There is one leader.
        if (role == (int)Roles.MEMBER_LEADER)
            World.Guilds.SetRole(Me, Roles.MEMBER_OFFICER);
        Say(Me, message => message.flags = new GroupMessage.MemberFlagsParams { user = user, flags = role, user_name = World.Find(user)!.Name });
        return true;
    }

    private bool Write(Group.Properties? change)
    {
        if (change == null || !GuildRules.AreValid(change))
            return false;
        var all = Own!.Properties;
        var news = new Group.Properties();
        if (change.descriptionSpecified)
            all.description = news.description = change.description;
        if (change.flagsSpecified)
            all.flags = news.flags = change.flags;
        if (change.minimum_infamySpecified)
            all.minimum_infamy = news.minimum_infamy = change.minimum_infamy;
        World.Guilds.SetDescription(Own!.Id, all);
        Say(Me, message => message.props = news);
        return true;
    }

    /// <summary>Adds who is invited and who asks.</summary>
    public void Describe(GroupInfo info)
    {
        foreach (var (id, letter) in Book.Invited)
        {
            var card = World.Find(id)!.ToMember();
            (card.timestamp, card.invite_sender, card.invite_sender_name) = (letter.Sent.ToUnixTimeSeconds(), Me, Account.Get<ProfileState>().Name);
            info.invites.Add(card);
        }
        foreach (var (id, at) in Book.Asking)
        {
            var card = World.Find(id)!.ToMember();
            card.timestamp = at.ToUnixTimeSeconds();
            info.join_requests.Add(card);
        }
        (info.total_invites, info.total_join_requests) = ((uint)info.invites.Count, (uint)info.join_requests.Count);
    }

    /// <summary>What has happened at the door since anybody looked.</summary>
    /// <param name="isLive">The client has the guild and hears of each change; else it gets the whole guild later.</param>
    public void CatchUp(bool isLive)
    {
        if (Own == null)
            return;
        m_isLive = isLive;
        foreach (var (id, letter) in Book.Invited.Where(entry => entry.Value.Answered <= UtcNow).ToArray())
            Decide(Own, World.Find(id)!, letter);
        while (Book.NextComer <= UtcNow && Own is { } guild)
        {
            var at = Book.NextComer;
            Book.NextComer = at + Between(guild.MemberCount);
            Knock(guild, at);
        }
        m_isLive = true;
    }

    /// <summary>The first ones come within a minute; a large crew waits for days.</summary>
    private static TimeSpan Between(int members) => TimeSpan.FromSeconds(Math.Min(25 * Math.Pow(2.2, members - 1), 86400));

    /// <summary>Who has no guild mostly likes to come; who has one rarely does.</summary>
    private void Decide(Guild guild, WorldCaptain captain, GuildRequest letter)
    {
        // Letters are read by those who are there, and after half a day by everybody.
        if (!captain.IsOnline && letter.Answered.AddHours(12) > UtcNow)
            return;
        Book.Invited.Remove(captain.Id);
        if (guild.MemberCount < guild.Capacity && captain.RandomValue("invitation", letter.Sent.ToUnixTimeSeconds()) < (captain.Guild == null ? 0.85f : 0.15f))
            Enter(guild, captain, UtcNow);
        else
            Say(captain.Id, message => message.deny = new GroupMessage.DenyParams { joiner = captain.Id, denied_group = guild.Address, denied_name = captain.Name });
    }

    private void Enter(Guild guild, WorldCaptain captain, DateTimeOffset at)
    {
        Move(captain.Id, guild.Id, at);
        Say(captain.Id, message => message.join = Join(guild, captain, false), at);
    }

    private static GroupMessage.JoinParams Join(Guild guild, WorldCaptain captain, bool isRequest) =>
        new() { joiner = captain.Id, Group = guild.Address, group_properties = guild.Properties, is_request = isRequest, member_info = captain.ToMember() };

    /// <summary>A captain without a guild, of about the members' strength, comes or asks.</summary>
    private void Knock(Guild guild, DateTimeOffset at)
    {
        if (guild.MemberCount >= Busy || (guild.Properties.flags & (int)Group.GroupFlags.GROUP_INVITEONLY) != 0)
            return;
        var strength = (Account.Get<ProfileState>().Infamy ?? 0) + guild.Rating;
        var seekers = World.Captains
            .Where(captain => captain.Guild == null && captain.Infamy >= guild.Properties.minimum_infamy && !Book.Asking.ContainsKey(captain.Id) && !Book.Invited.ContainsKey(captain.Id)
                && !Book.SentAway.Contains(captain.Id))
            .OrderBy(captain => captain.IsOnline ? 0 : 1).ThenBy(captain => Math.Abs((long)captain.Infamy - strength / guild.MemberCount)).Take(12).ToList();
        if (seekers.Count == 0)
            return;
        var captain = seekers[World.RandomFor("knock", at.ToUnixTimeSeconds()).Next(seekers.Count)];
        if ((guild.Properties.flags & (int)Group.GroupFlags.GROUP_BYREQUEST) == 0)
        {
            Enter(guild, captain, at);
        }
        else if (Book.Asking.Count < MostAsking && IsOfficer)
        {
            Book.Asking[captain.Id] = at;
            Say(captain.Id, message => message.join = Join(guild, captain, true), at);
        }
    }

    protected internal override void Step()
    {
        if (UtcNow < m_lookAt || !Session.IsInHarbour)
            return;
        m_lookAt = UtcNow.AddSeconds(1);
        CatchUp(true);
        if (m_hasMoved)
            Get<Guilds>().SendOwn();
        m_hasMoved = false;
    }
}
