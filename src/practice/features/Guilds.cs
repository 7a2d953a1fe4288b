using System.Text.RegularExpressions;
using Zorth.Data;
using Zorth.Net;
using Zorth.Proto;
using Zorth.Tables;
using Group = Zorth.Data.Group;

namespace Zorth.Practice;

/// <summary>The guild that the player founded; part of the account. Without a name there is none.</summary>
public sealed class Membership
{
    public string Name = "";
    public string Tag = "";
    public string Description = "";
    public int Flags;
    public uint MinimumInfamy;
}

/// <summary>Founds the player's guild, tells of it in the harbour, and lets the player leave it.</summary>
[HubOrder(HubStep.Friends)]
public sealed class Guilds : Feature
{
    private const uint OwnGuild = 1;

    private static readonly ulong s_address = GroupAddress.Of(Group.Type.Guild, OwnGuild);

    private Membership Membership => Account.Get<Membership>();

    private bool IsMember => Membership.Name.Length > 0;

    protected internal override void Start()
    {
        On<GuildCreate>(message =>
        {
            if (Refuse(message.properties) is { } error)
                Send(new GroupError { error = error });
            else
                EnterHub();
            // The client has counted the fee already.
            Get<Wallet>().SendBalances();
        });
        On<LeaveGroup>(message =>
        {
            if (message.group_type != Group.Type.Guild || !IsMember)
            {
                Send(new GroupError { error = GroupError.Code.NO_GROUP });
                return;
            }
            Membership.Name = "";
            Send(new LeftGroup { Group = s_address });
        });
    }

    protected internal override void EnterHub()
    {
        if (IsMember)
            Send(new GroupMembership { info = MakeInfo() });
        else
            Send(new NoGroup { type = Group.Type.Guild });
    }

    private static bool Fits(string text, string part) =>
        text.Length >= StaticData.GetConfigInt($"GUILD_{part}_MINLEN") && text.Length <= StaticData.GetConfigInt($"GUILD_{part}_MAXLEN");

    /// <summary>Takes the fee and founds the guild, or tells what stands in the way.</summary>
    private GroupError.Code? Refuse(Group.Properties? wanted)
    {
        var (name, tag, description) = ((wanted?.name ?? "").Trim(), wanted?.tag ?? "", wanted?.description ?? "");
        if (IsMember)
            return GroupError.Code.ALREADY_IN_GROUP;
        if (!Fits(name, "NAME") || !Fits(tag, "TAG") || !Fits(description, "DESC")
            || !tag.All(letter => Regex.IsMatch(letter.ToString(), StaticData.GetConfigString("GUILD_TAG_VALIDATOR") ?? "")))
            return GroupError.Code.VALIDATION_FAILED;
        if (!Get<Wallet>().Pay(ResourceType.Type.SC_CREW, StaticData.GetConfigInt("GUILD_FOUNDING_FEE")))
            return GroupError.Code.INSUFFICIENT_CURRENCY;
        var guild = Membership;
        (guild.Name, guild.Tag, guild.Description, guild.Flags, guild.MinimumInfamy) = (name, tag, description, wanted!.flags, wanted.minimum_infamy);
        return null;
    }

    private GroupInfo MakeInfo()
    {
        var (guild, me) = (Membership, Account.Get<Profile>());
        var info = new GroupInfo
        {
            Group = s_address,
            capacity = 30,
            rating = me.Infamy ?? 0,
            properties = new Group.Properties { name = guild.Name, tag = guild.Tag, description = guild.Description, flags = guild.Flags },
        };
        if (guild.MinimumInfamy > 0)
            info.properties.minimum_infamy = guild.MinimumInfamy;
        info.members.Add(new MemberInfo
        {
            id = me.UserId,
            name = me.Name,
            flags = (int)Group.MemberFlags.MEMBER_LEADER,
            country = me.Country,
            badge = me.Badge,
            captain_level = CaptainCurve.CaptainLevel(me.Xp),
            guild_id = OwnGuild,
            guild_name = guild.Name,
            guild_tag = guild.Tag,
        });
        return info;
    }
}
