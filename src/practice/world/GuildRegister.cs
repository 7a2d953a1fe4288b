using Group = Zorth.Data.Group;
using Roles = Zorth.Data.Group.MemberFlags;

namespace Zorth.Practice;

/// <summary>All guilds and who belongs to them: as the world began, and what the player has changed since.</summary>
public sealed class GuildRegister
{
    public const uint Capacity = 30;

    /// <summary>The number of the guild that the player founds.</summary>
    public const uint Founded = 1;

    private const uint First = 100;
    private const int Officers = 3;

    private readonly World m_world;
    private readonly Dictionary<uint, Guild> m_guilds = [];
    private readonly Dictionary<uint, uint> m_first = [];
    private readonly Dictionary<uint, int> m_roles = [];

    internal GuildRegister(World world)
    {
        m_world = world;
        var dice = Fate.Dice(world.Seed, "guilds");
        var (charters, next) = (GuildCharters.All, 0);
        // People of about the same strength find each other, and some never do.
        var seekers = world.Skippers.Where(skipper => skipper.Own("company") < 0.72f).OrderBy(skipper => skipper.InfamyAt(world.Begun) + 900 * skipper.Own("circle")).ToList();
        for (var i = 0; i < charters.Count; i++)
        {
            var left = seekers.Count - next;
            var size = i == charters.Count - 1 ? left : Math.Min(left, left / (charters.Count - i) + dice.Next(-5, 6));
            var members = seekers.GetRange(next, Math.Clamp(size, 1, (int)Capacity - 2));
            next += members.Count;
            var id = First + (uint)i;
            var type = i % 5 == 2 ? Group.GroupFlags.GROUP_INVITEONLY : i % 3 == 1 ? Group.GroupFlags.GROUP_BYREQUEST : Group.GroupFlags.GROUP_NONE;
            var properties = new Group.Properties { name = charters[i].Name, tag = charters[i].Tag, description = charters[i].Description, flags = (int)type };
            if (members.Min(member => member.InfamyAt(world.Begun)) / 2 / 100 * 100 is > 0 and var least)
                properties.minimum_infamy = least;
            m_guilds[id] = new Guild(this, id, properties);
            members = [.. members.OrderByDescending(member => member.Level)];
            for (var m = 0; m < members.Count; m++)
            {
                m_first[members[m].Id] = id;
                if (m <= Officers)
                    m_roles[members[m].Id] = (int)(m == 0 ? Roles.MEMBER_LEADER : Roles.MEMBER_OFFICER);
            }
        }
    }

    private Membership Changes => m_world.Account.Get<Membership>();

    /// <summary>Every guild, the player's too.</summary>
    public IEnumerable<Guild> All => Find(Founded) is { } own ? m_guilds.Values.Prepend(own) : m_guilds.Values;

    /// <summary>The guild with this number, or null.</summary>
    public Guild? Find(uint id)
    {
        if (id != Founded)
            return m_guilds.GetValueOrDefault(id);
        if (Changes is not { Name.Length: > 0 } own)
            return null;
        var properties = new Group.Properties { name = own.Name, tag = own.Tag, description = own.Description, flags = own.Flags };
        if (own.MinimumInfamy > 0)
            properties.minimum_infamy = own.MinimumInfamy;
        return new Guild(this, Founded, properties);
    }

    public Guild? Of(uint skipper) => Find(NumberOf(skipper));

    private uint NumberOf(uint skipper) => Changes.Moves.TryGetValue(skipper, out var guild) ? guild : m_first.GetValueOrDefault(skipper);

    public Guild? PlayersGuild => Find(Changes.Guild ?? Founded);

    internal IReadOnlyList<Skipper> MembersOf(uint guild) => [.. m_world.Skippers.Where(skipper => NumberOf(skipper.Id) == guild).OrderByDescending(skipper => skipper.Infamy)];

    internal int RoleOf(uint guild, uint user)
    {
        if (Changes.Roles.TryGetValue(user, out var role))
            return role;
        if (guild == Founded && m_world.Find(user) == null)
            return (int)Roles.MEMBER_LEADER;
        return m_first.GetValueOrDefault(user) == guild ? m_roles.GetValueOrDefault(user) : 0;
    }

    public void SetRole(uint user, Roles role) => Changes.Roles[user] = (int)role;

    /// <summary>Brings a captain into a guild; 0 sends them out of theirs.</summary>
    public void Move(uint skipper, uint guild)
    {
        Changes.Moves[skipper] = guild;
        Changes.Roles.Remove(skipper);
    }

    /// <summary>The player founds a guild and leads it.</summary>
    public Guild Found(uint player, Group.Properties properties)
    {
        var own = Changes;
        (own.Name, own.Tag, own.Description, own.Flags, own.MinimumInfamy) = (properties.name, properties.tag, properties.description ?? "", properties.flags, properties.minimum_infamy);
        own.Guild = null;
        own.Roles.Remove(player);
        return Find(Founded)!;
    }

    /// <summary>The player joins a guild of the world.</summary>
    public void Join(uint player, Guild guild)
    {
        Changes.Guild = guild.Id;
        Changes.Roles.Remove(player);
    }

    /// <summary>The player leaves; a founded guild doesn't outlive it.</summary>
    public void Leave(uint player)
    {
        var own = Changes;
        if (PlayersGuild?.Id == Founded)
        {
            own.Name = "";
            foreach (var (skipper, _) in own.Moves.Where(move => move.Value == Founded).ToArray())
                own.Moves.Remove(skipper);
        }
        own.Guild = 0;
        own.Roles.Remove(player);
    }
}
