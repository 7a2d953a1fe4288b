using Zorth.Proto;
using Zorth.Rules.Net;
using Group = Zorth.Data.Group;

namespace Zorth.Practice;

/// <summary>A guild of the world: one of its own, or the player's.</summary>
public sealed class Guild
{
    private readonly GuildRegister m_register;

    internal Guild(GuildRegister register, uint id, Group.Properties properties) => (m_register, Id, Properties) = (register, id, properties);

    public uint Id { get; }

    /// <summary>By which messages name the guild.</summary>
    public ulong Address => new GroupAddress(Group.Type.Guild, Id).Repr;

    public Group.Properties Properties { get; }

    public string Name => Properties.name;

    public string Tag => Properties.tag;

    public uint Capacity => GuildRegister.Capacity;

    /// <summary>The world's captains in it, the most infamous first; the player isn't among them.</summary>
    public IReadOnlyList<WorldCaptain> Members => m_register.MembersOf(Id);

    public int Count => Members.Count + (m_register.PlayersGuild?.Id == Id ? 1 : 0);

    /// <summary>All members' infamy together, without the player's.</summary>
    public uint Rating => (uint)Members.Sum(member => member.Infamy);

    /// <summary>Bits of <see cref="Group.MemberFlags"/>: leader, officer or neither.</summary>
    public int RoleOf(uint user) => m_register.RoleOf(Id, user);

    /// <param name="player">The player's card, if the player is a member.</param>
    public GroupInfo ToInfo(MemberInfo? player = null)
    {
        var info = new GroupInfo { Group = Address, capacity = Capacity, rating = Rating + (player?.infamy ?? 0), properties = Properties };
        if (player != null)
            info.members.Add(player);
        info.members.AddRange(Members.Select(member => member.ToMember()));
        return info;
    }

    public GuildSearchResults.Guild ToResult() => new() { address = Address, properties = Properties, member_count = (uint)Count, capacity = Capacity, rating = Rating };

    /// <summary>The line in the table of guilds.</summary>
    public Leaderboard.Entry ToEntry(int rank) => new()
    {
        rank = (uint)rank,
        guild_id = Address,
        guild_name = Name,
        guild_tag = Tag,
        points = Rating,
        guild_members = (uint)Count,
        guild_capacity = Capacity,
    };
}
