using System.Text.RegularExpressions;
using Zorth.Data;
using Zorth.Net;
using Zorth.Proto;
using Zorth.Tables;
using Group = Zorth.Data.Group;

namespace Zorth.Practice;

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
            World.Guilds.Leave(Me);
            Send(new LeftGroup { Group = guild.Address });
        });
    }

    protected internal override void EnterHub()
    {
        if (Own is { } guild)
            Send(new GroupMembership { info = guild.ToInfo(MakeCard(guild)) });
        else
            Send(new NoGroup { type = Group.Type.Guild });
    }

    private static bool Fits(string text, string part) =>
        text.Length >= StaticData.GetConfigInt($"GUILD_{part}_MINLEN") && text.Length <= StaticData.GetConfigInt($"GUILD_{part}_MAXLEN");

    /// <summary>Takes the fee and founds the guild, or tells what stands in the way.</summary>
    private GroupError.Code? Refuse(Group.Properties? wanted)
    {
        var (name, tag, description) = ((wanted?.name ?? "").Trim(), wanted?.tag ?? "", wanted?.description ?? "");
        if (Own != null)
            return GroupError.Code.ALREADY_IN_GROUP;
        if (!Fits(name, "NAME") || !Fits(tag, "TAG") || !Fits(description, "DESC")
            || !tag.All(letter => Regex.IsMatch(letter.ToString(), StaticData.GetConfigString("GUILD_TAG_VALIDATOR") ?? "")))
            return GroupError.Code.VALIDATION_FAILED;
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
