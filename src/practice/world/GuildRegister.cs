using Zorth.Rules.Tables;
using Group = Zorth.Data.Group;
using Roles = Zorth.Data.Group.MemberFlags;

namespace Zorth.Practice;

/// <summary>Keeps all guilds and their members: those generated with the world, and the changes that the account stores.</summary>
public sealed class GuildRegister
{
    public const uint MaxMembers = 30;

    /// <summary>The id of the first simulated guild; guilds that the player founds have lower ones.</summary>
    private const uint FirstWorldGuild = 100;
    private const int OfficersPerGuild = 3;

    /// <summary>For how long memberships that have ended are kept.</summary>
    private static readonly TimeSpan s_membershipRetention = TimeSpan.FromDays(15);

    private readonly World m_world;
    private readonly Dictionary<uint, Guild> m_guilds = [];

    /// <summary>The guild that each captain was generated in, by captain id.</summary>
    private readonly Dictionary<uint, uint> m_initialGuilds = [];

    /// <summary>The roles of the generated leaders and officers, by captain id.</summary>
    private readonly Dictionary<uint, int> m_initialRoles = [];

    internal GuildRegister(World world)
    {
        m_world = world;
        var random = SeededRandom.Create(world.Seed, "guilds");
        var (descriptions, next) = (GuildDescriptions.All, 0);
        // Captains of similar infamy are in the same guild, and some are in none.
        var candidates = world.Captains.Where(captain => captain.RandomValue("company") < 0.72f).OrderBy(captain => captain.InfamyAt(world.StartTime) + 900 * captain.RandomValue("circle")).ToList();
        for (var i = 0; i < descriptions.Count; i++)
        {
            var remaining = candidates.Count - next;
            var size = i == descriptions.Count - 1 ? remaining : Math.Min(remaining, remaining / (descriptions.Count - i) + random.Next(-5, 6));
            var members = candidates.GetRange(next, Math.Clamp(size, 1, (int)MaxMembers - 2));
            next += members.Count;
            var id = FirstWorldGuild + (uint)i;
            var type = i % 5 == 2 ? Group.GroupFlags.GROUP_INVITEONLY : i % 3 == 1 ? Group.GroupFlags.GROUP_BYREQUEST : Group.GroupFlags.GROUP_NONE;
            var properties = new Group.Properties { name = descriptions[i].Name, tag = descriptions[i].Tag, description = descriptions[i].Description, flags = (int)type };
            if (members.Min(member => member.InfamyAt(world.StartTime)) / 2 / 100 * 100 is > 0 and var minInfamy)
                properties.minimum_infamy = minInfamy;
            m_guilds[id] = new Guild(this, id, properties);
            members = [.. members.OrderByDescending(member => member.Level)];
            for (var m = 0; m < members.Count; m++)
            {
                m_initialGuilds[members[m].Id] = id;
                if (m <= OfficersPerGuild)
                    m_initialRoles[members[m].Id] = (int)(m == 0 ? Roles.MEMBER_LEADER : Roles.MEMBER_OFFICER);
            }
        }
    }

    private GuildRegisterState State => m_world.Account.Get<GuildRegisterState>();

    /// <summary>All guilds, including those that the player founded.</summary>
    public IEnumerable<Guild> All => State.Descriptions.Keys.Where(id => id < FirstWorldGuild).Concat(m_guilds.Keys).Select(id => Find(id)!);

    /// <summary>Finds a guild by its id, or null.</summary>
    public Guild? Find(uint id)
    {
        if (!State.Descriptions.TryGetValue(id, out var changed))
            return m_guilds.GetValueOrDefault(id);
        var properties = new Group.Properties { name = changed.Name, tag = changed.Tag, description = changed.Description, flags = changed.Flags };
        if (changed.MinimumInfamy > 0)
            properties.minimum_infamy = changed.MinimumInfamy;
        return new Guild(this, id, properties);
    }

    /// <summary>Whether the tables enable guilds. While they don't, nobody is in a guild; memberships are kept.</summary>
    private static bool IsEnabled => StaticData.GetConfigBool("ENABLE_GUILDS");

    /// <summary>Finds the guild of a simulated captain, or null.</summary>
    public Guild? FindGuildOf(uint captain) => IsEnabled ? Find(GuildIdOf(captain)) : null;

    private uint GuildIdOf(uint captain) => State.CurrentGuilds.TryGetValue(captain, out var guild) ? guild : m_initialGuilds.GetValueOrDefault(captain);

    /// <summary>The player's guild, or null.</summary>
    public Guild? PlayersGuild => IsEnabled ? Find(State.Guild ?? 0) : null;

    internal uint PlayersInfamy => m_world.Account.Get<ProfileState>().Infamy ?? 0;

    /// <summary>When the player founded the guild; null for simulated ones.</summary>
    public DateTimeOffset? FoundingTimeOf(uint guild) => State.Descriptions.GetValueOrDefault(guild)?.Founded;

    internal IReadOnlyList<WorldCaptain> CaptainsOf(uint guild) => [.. m_world.Captains.Where(captain => GuildIdOf(captain.Id) == guild).OrderByDescending(captain => captain.Infamy)];

    /// <summary>Lists all captains who were in the guild at some time after this one, and from when to when.</summary>
    internal IEnumerable<(WorldCaptain Captain, DateTimeOffset From, DateTimeOffset Until)> FindMemberships(uint guild, DateTimeOffset after)
    {
        var state = State;
        return CaptainsOf(guild).Select(captain => (captain, state.MemberSince.GetValueOrDefault(captain.Id), DateTimeOffset.MaxValue))
            .Concat(state.PastMemberships.Where(membership => membership.Guild == guild && membership.Until > after && m_world.Find(membership.Captain) != null)
                .Select(membership => (m_world.Find(membership.Captain)!, membership.From, membership.Until)));
    }

    internal int RoleOf(uint guild, uint user) =>
        State.Roles.TryGetValue(user, out var role) ? role : GuildIdOf(user) == guild && m_initialGuilds.GetValueOrDefault(user) == guild ? m_initialRoles.GetValueOrDefault(user) : 0;

    public void SetRole(uint user, Roles role) => State.Roles[user] = (int)role;

    /// <summary>Moves a simulated captain to another guild; 0 only removes them from theirs.</summary>
    public void MoveCaptain(uint captain, uint guild, DateTimeOffset? at = null)
    {
        var (state, now) = (State, at ?? m_world.Now);
        if (GuildIdOf(captain) is > 0 and var before)
            state.PastMemberships.Add(new PastMembership(captain, before, state.MemberSince.GetValueOrDefault(captain), now));
        state.PastMemberships.RemoveAll(membership => membership.Until < m_world.Now - s_membershipRetention);
        state.CurrentGuilds[captain] = guild;
        state.MemberSince[captain] = now;
        state.Roles[captain] = 0;
    }

    /// <summary>Creates a guild with the player as its leader.</summary>
    public Guild CreateGuild(uint player, Group.Properties properties)
    {
        // The id of a deleted guild isn't used again soon, since past memberships are stored by guild id.
        var id = State.LastFounded;
        do
            id = id % (FirstWorldGuild - 1) + 1;
        while (State.Descriptions.ContainsKey(id));
        State.LastFounded = id;
        SetProperties(id, properties).Founded = m_world.Now;
        var guild = Find(id)!;
        Join(player, guild);
        SetRole(player, Roles.MEMBER_LEADER);
        return guild;
    }

    /// <summary>Changes a guild's name, description and rules for joining, or stores those of a new guild.</summary>
    public GuildDescription SetProperties(uint guild, Group.Properties properties) => State.Descriptions[guild] = new GuildDescription
    {
        Name = properties.name,
        Tag = properties.tag,
        Description = properties.description ?? "",
        Flags = properties.flags,
        MinimumInfamy = properties.minimum_infamy,
        Founded = FoundingTimeOf(guild),
    };

    /// <summary>Makes the player a member of a guild.</summary>
    public void Join(uint player, Guild guild)
    {
        State.Guild = guild.Id;
        State.MemberSince[player] = m_world.Now;
        State.Roles[player] = 0;
    }

    /// <summary>Removes the player from their guild. A founded guild is deleted with its last member.</summary>
    public void Leave(uint player)
    {
        var state = State;
        if (PlayersGuild is { Id: < FirstWorldGuild, Members.Count: 0 } empty)
        {
            state.Descriptions.Remove(empty.Id);
            state.LastFounded = Math.Max(state.LastFounded, empty.Id);
        }
        state.Guild = 0;
        state.Roles.Remove(player);
        state.MemberSince.Remove(player);
    }
}
