using Zorth.Proto;
using Zorth.Rules.Net;
using Group = Zorth.Data.Group;

namespace Zorth.Practice;

/// <summary>A guild, simulated or founded by the player, with its members and the messages that describe it.</summary>
public sealed class Guild
{
    private readonly GuildRegister m_register;

    internal Guild(GuildRegister register, uint id, Group.Properties properties) => (m_register, Id, Properties) = (register, id, properties);

    public uint Id { get; }

    /// <summary>The number that stands for the guild in messages; it contains the type of group and <see cref="Id"/>.</summary>
    public ulong Address => new GroupAddress(Group.Type.Guild, Id).Repr;

    public Group.Properties Properties { get; }

    public string Name => Properties.name;

    public string Tag => Properties.tag;

    public uint Capacity => GuildRegister.MaxMembers;

    /// <summary>The simulated captains in the guild, the highest infamy first; the player isn't among them.</summary>
    public IReadOnlyList<WorldCaptain> Members => m_register.CaptainsOf(Id);

    private bool IsPlayers => m_register.PlayersGuild?.Id == Id;

    /// <summary>How many members the guild has, with the player.</summary>
    public int MemberCount => Members.Count + (IsPlayers ? 1 : 0);

    /// <summary>The sum of the members' infamy, with the player's.</summary>
    public uint Rating => (uint)Members.Sum(member => member.Infamy) + (IsPlayers ? m_register.PlayersInfamy : 0);

    /// <summary>A member's role, in bits of <see cref="Group.MemberFlags"/>: leader, officer or neither.</summary>
    public int RoleOf(uint user) => m_register.RoleOf(Id, user);

    /// <summary>Makes the message that describes the guild and its members.</summary>
    /// <param name="player">The player's member entry, if the player is a member.</param>
    public GroupInfo ToInfo(MemberInfo? player = null)
    {
        var info = new GroupInfo { Group = Address, capacity = Capacity, rating = Rating, properties = Properties };
        if (player != null)
            info.members.Add(player);
        info.members.AddRange(Members.Select(member => member.ToMember()));
        return info;
    }

    /// <summary>Makes the guild's entry in search results.</summary>
    public GuildSearchResults.Guild ToSearchResult() => new() { address = Address, properties = Properties, member_count = (uint)MemberCount, capacity = Capacity, rating = Rating };

    /// <summary>Makes the guild's entry in the leaderboard.</summary>
    public Leaderboard.Entry ToLeaderboardEntry(int rank) => new()
    {
        rank = (uint)rank,
        guild_id = Address,
        guild_name = Name,
        guild_tag = Tag,
        points = Rating,
        guild_members = (uint)MemberCount,
        guild_capacity = Capacity,
    };
}
