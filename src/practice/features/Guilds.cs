/*
 * Handles the player's membership in a guild: founding, joining, leaving, and the weekly
 * invitation from a guild that suits the player. The guild itself lives in World.Guilds and is
 * looked up through Own on each use, so a change there shows at once in what is sent next. The
 * account keeps only the week of the last refusal. On entering the harbour the client gets the
 * invitations first, then either the whole guild or word that there is none.
 */
using System.Text.RegularExpressions;
using Zorth.Data;
using Zorth.Net;
using Zorth.Proto;
using Zorth.Tables;
using Group = Zorth.Data.Group;

namespace Zorth.Practice;

/// <summary>In which week the player last said no to a guild that asked; part of the account.</summary>
public sealed class Suitors
{
    /// <summary>
    /// Null until the first refusal, and so equal to no week.
    /// </summary>
    public int? Refused;
}

/// <summary>Founds the player's guild, tells of it in the harbour, and lets the player leave it.</summary>
[HubOrder(HubStep.Friends)]
public sealed class Guilds : Feature
{
    private Guild? Own => World.Guilds.PlayersGuild;

    private uint Me => Account.Get<Profile>().UserId;

    protected internal override void Start()
    {
        On<GuildCreate>(message =>
        {
            // Refuse also does the founding: null means that the fee is paid and the guild stands.
            if (Refuse(message.properties) is { } error)
                Send(new GroupError { error = error });
            else
                EnterHub();
            // The client has counted the fee already.
            Get<Wallet>().SendBalances();
        });
        On<LeaveGroup>(message =>
        {
            if (message.group_type != Group.Type.Guild || Own is not { } guild)
            {
                Send(new GroupError { error = GroupError.Code.NO_GROUP });
                return;
            }
            // The guild was read before this, since its address is still needed for the answer
            // once the player is out.
            World.Guilds.Leave(Me);
            Send(new LeftGroup { Group = guild.Address });
        });
        On<JoinGroup>(message => Join(GroupAddress.FromRepr(message.Group)));
        On<RefuseInviteOrRetractJoinRequest>(message =>
        {
            // One refusal holds for the rest of the week, whichever guild it was meant for, so the
            // list sent next is empty.
            Account.Get<Suitors>().Refused = Almanac.WeekOf(UtcNow);
            SendRequests();
        });
    }

    /// <summary>A guild of about the player's strength asks once a week, as long as the player has none.</summary>
    private Guild? Suitor
    {
        get
        {
            var (me, week) = (Account.Get<Profile>(), Almanac.WeekOf(UtcNow));
            if (Own != null || Account.Get<Suitors>().Refused == week || !StaticData.IsUnlocked(Unlock.Bit.GUILDS, (int)CaptainCurve.CaptainLevel(me.Xp)))
                return null;
            // Nearness is the rating per member against the player's own: 12000 over 10 members
            // gives 1200, which is 200 away from a player at 1000. IsOpenTo has already dropped
            // empty guilds, so the division can't meet a zero, and long lets the difference go
            // below zero.
            var fitting = World.Guilds.All.Where(guild => IsOpenTo(guild, me)).OrderBy(guild => Math.Abs((long)guild.Rating / guild.Count - (me.Infamy ?? 0))).Take(6).ToList();
            // The choice isn't stored. Each read draws again with the dice for this week, and Join
            // compares its guild with such a fresh draw.
            return fitting.Count == 0 ? null : fitting[World.Dice("suitor", week).Next(fitting.Count)];
        }
    }

    private static bool IsOpenTo(Guild guild, Profile me) => guild.Count > 0 && guild.Count < guild.Capacity && guild.Properties.minimum_infamy <= (me.Infamy ?? 0);

    private void SendRequests()
    {
        var requests = new StandingGroupRequests();
        if (Suitor is { } suitor)
        {
            // The start of the week serves as the time of asking, so it stays the same however
            // often the list is sent.
            var asked = Almanac.StartOfWeek(Almanac.WeekOf(UtcNow)).ToUnixTimeSeconds();
            requests.received_invites.Add(new StandingGroupRequests.Request { Group = suitor.Address, properties = suitor.Properties, timestamp_utc = asked });
        }
        Send(requests);
    }

    private void Join(GroupAddress address)
    {
        const int closed = (int)(Group.GroupFlags.GROUP_INVITEONLY | Group.GroupFlags.GROUP_BYREQUEST);
        var me = Account.Get<Profile>();
        var guild = address.Type == Group.Type.Guild ? World.Guilds.Find((uint)address.Id) : null;
        // The order matters: the guild is known to exist before its flags are read. The suitor has
        // invited the player, so its flags don't keep the player out; any other guild must be
        // neither closed nor unfit.
        var error = Own != null ? GroupError.Code.ALREADY_IN_GROUP
            : guild == null ? GroupError.Code.NO_GROUP
            : guild.Id != Suitor?.Id && ((guild.Properties.flags & closed) != 0 || !IsOpenTo(guild, me)) ? GroupError.Code.VALIDATION_FAILED
            : default(GroupError.Code?);
        if (error is { } code)
        {
            Send(new GroupError { error = code });
            return;
        }
        // Joining comes before the card and SendGuild, because the card takes the player's role
        // from the guild and SendGuild needs Own to be set.
        World.Guilds.Join(Me, guild!);
        var join = new GroupMessage.JoinParams { joiner = Me, Group = guild!.Address, group_properties = guild.Properties, member_info = MakeCard(guild) };
        // The whole guild comes with the player in it: who joins is told to the others only.
        Get<Chats>().Keep(guild.Address, Me, me.Name, message => message.join = join, UtcNow);
        SendGuild();
    }

    private void SendGuild()
    {
        var info = Own!.ToInfo(MakeCard(Own));
        info.latest_message_sequence = Get<Chats>().LogOf(Own.Address).Last;
        info.fleet_proposals.AddRange(Get<MateCalls>().Open);
        Send(new GroupMembership { info = info });
    }

    protected internal override void EnterHub()
    {
        SendRequests();
        if (Own != null)
            SendGuild();
        else
            Send(new NoGroup { type = Group.Type.Guild });
    }

    /// <summary>
    /// Both limits are inclusive, and the part completes the setting's name: "TAG" reads
    /// GUILD_TAG_MINLEN and GUILD_TAG_MAXLEN.
    /// </summary>
    private static bool Fits(string text, string part) =>
        text.Length >= StaticData.GetConfigInt($"GUILD_{part}_MINLEN") && text.Length <= StaticData.GetConfigInt($"GUILD_{part}_MAXLEN");

    /// <summary>Takes the fee and founds the guild, or tells what stands in the way.</summary>
    private GroupError.Code? Refuse(Group.Properties? wanted)
    {
        // Only the name is trimmed; a missing request counts as three empty texts and meets the
        // same limits.
        var (name, tag, description) = ((wanted?.name ?? "").Trim(), wanted?.tag ?? "", wanted?.description ?? "");
        if (Own != null)
            return GroupError.Code.ALREADY_IN_GROUP;
        if (!Fits(name, "NAME") || !Fits(tag, "TAG") || !Fits(description, "DESC")
            || !tag.All(letter => Regex.IsMatch(letter.ToString(), StaticData.GetConfigString("GUILD_TAG_VALIDATOR") ?? "")))
            return GroupError.Code.VALIDATION_FAILED;
        // Paying is the last check, so a request refused for another reason costs nothing.
        if (!Get<Wallet>().Pay(ResourceType.Type.SC_CREW, StaticData.GetConfigInt("GUILD_FOUNDING_FEE")))
            return GroupError.Code.INSUFFICIENT_CURRENCY;
        World.Guilds.Found(Me, new Group.Properties { name = name, tag = tag, description = description, flags = wanted!.flags, minimum_infamy = wanted.minimum_infamy });
        return null;
    }

    /// <summary>The player as others in the guild see them.</summary>
    private MemberInfo MakeCard(Guild guild)
    {
        var me = Account.Get<Profile>();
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
