using Zorth.Rules.Tables;
using Group = Zorth.Data.Group;
using Roles = Zorth.Data.Group.MemberFlags;

namespace Zorth.Practice;

/// <summary>All guilds and who belongs to them: as the world began, and what the player has changed since.</summary>
public sealed class GuildRegister
{
    public const uint Capacity = 30;

    /// <summary>The number of the world's first guild; those that the player founds have lower ones.</summary>
    private const uint First = 100;
    private const int Officers = 3;

    private static readonly TimeSpan s_remembered = TimeSpan.FromDays(15);

    private readonly World m_world;
    private readonly Dictionary<uint, Guild> m_guilds = [];
    private readonly Dictionary<uint, uint> m_first = [];
    private readonly Dictionary<uint, int> m_roles = [];

    internal GuildRegister(World world)
    {
        m_world = world;
        var random = SeededRandom.Create(world.Seed, "guilds");
        var (charters, next) = (GuildDescriptions.All, 0);
        // People of about the same strength find each other, and some never do.
        var seekers = world.Captains.Where(captain => captain.Share("company") < 0.72f).OrderBy(captain => captain.InfamyAt(world.Begun) + 900 * captain.Share("circle")).ToList();
        for (var i = 0; i < charters.Count; i++)
        {
            var left = seekers.Count - next;
            var size = i == charters.Count - 1 ? left : Math.Min(left, left / (charters.Count - i) + random.Next(-5, 6));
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

    private GuildRegisterState State => m_world.Account.Get<GuildRegisterState>();

    /// <summary>Every guild, the player's too.</summary>
    public IEnumerable<Guild> All => State.Charters.Keys.Where(id => id < First).Concat(m_guilds.Keys).Select(id => Find(id)!);

    /// <summary>The guild with this number, or null.</summary>
    public Guild? Find(uint id)
    {
        if (!State.Charters.TryGetValue(id, out var own))
            return m_guilds.GetValueOrDefault(id);
        var properties = new Group.Properties { name = own.Name, tag = own.Tag, description = own.Description, flags = own.Flags };
        if (own.MinimumInfamy > 0)
            properties.minimum_infamy = own.MinimumInfamy;
        return new Guild(this, id, properties);
    }

    /// <summary>While guilds are switched off nobody is in one, and nobody hears of one. Who was comes back to it.</summary>
    private static bool AreOn => StaticData.GetConfigBool("ENABLE_GUILDS");

    public Guild? Of(uint captain) => AreOn ? Find(NumberOf(captain)) : null;

    private uint NumberOf(uint captain) => State.Moves.TryGetValue(captain, out var guild) ? guild : m_first.GetValueOrDefault(captain);

    public Guild? PlayersGuild => AreOn ? Find(State.Guild ?? 0) : null;

    /// <summary>When the player founded the guild; null for those of the world.</summary>
    public DateTimeOffset? FoundedAt(uint guild) => State.Charters.GetValueOrDefault(guild)?.Founded;

    internal IReadOnlyList<WorldCaptain> MembersOf(uint guild) => [.. m_world.Captains.Where(captain => NumberOf(captain.Id) == guild).OrderByDescending(captain => captain.Infamy)];

    /// <summary>Everybody who was in the guild at some time after this moment, and from when to when.</summary>
    internal IEnumerable<(WorldCaptain Skipper, DateTimeOffset From, DateTimeOffset Until)> CrewOf(uint guild, DateTimeOffset after)
    {
        var own = State;
        return MembersOf(guild).Select(captain => (captain, own.Since.GetValueOrDefault(captain.Id), DateTimeOffset.MaxValue))
            .Concat(own.Gone.Where(stay => stay.Guild == guild && stay.Until > after && m_world.Find(stay.Skipper) != null).Select(stay => (m_world.Find(stay.Skipper)!, stay.From, stay.Until)));
    }

    internal int RoleOf(uint guild, uint user) =>
        State.Roles.TryGetValue(user, out var role) ? role : NumberOf(user) == guild && m_first.GetValueOrDefault(user) == guild ? m_roles.GetValueOrDefault(user) : 0;

    public void SetRole(uint user, Roles role) => State.Roles[user] = (int)role;

    /// <summary>Brings a captain into a guild; 0 sends them out of theirs.</summary>
    public void Move(uint captain, uint guild, DateTimeOffset? at = null)
    {
        var (own, now) = (State, at ?? m_world.Now);
        if (NumberOf(captain) is > 0 and var before)
            own.Gone.Add(new PastMembership(captain, before, own.Since.GetValueOrDefault(captain), now));
        own.Gone.RemoveAll(stay => stay.Until < m_world.Now - s_remembered);
        own.Moves[captain] = guild;
        own.Since[captain] = now;
        own.Roles[captain] = 0;
    }

    /// <summary>The player founds a guild and leads it.</summary>
    public Guild Found(uint player, Group.Properties properties)
    {
        // A new guild has none of an old one's past, which is kept by the number.
        var id = State.LastFounded;
        do
            id = id % (First - 1) + 1;
        while (State.Charters.ContainsKey(id));
        State.LastFounded = id;
        Write(id, properties).Founded = m_world.Now;
        var guild = Find(id)!;
        Join(player, guild);
        SetRole(player, Roles.MEMBER_LEADER);
        return guild;
    }

    /// <summary>Changes what a guild says of itself.</summary>
    public GuildDescription Write(uint guild, Group.Properties properties) => State.Charters[guild] = new GuildDescription
    {
        Name = properties.name,
        Tag = properties.tag,
        Description = properties.description ?? "",
        Flags = properties.flags,
        MinimumInfamy = properties.minimum_infamy,
        Founded = FoundedAt(guild),
    };

    public void Join(uint player, Guild guild)
    {
        State.Guild = guild.Id;
        State.Since[player] = m_world.Now;
        State.Roles[player] = 0;
    }

    /// <summary>The player leaves. A guild that was founded ends with its last member.</summary>
    public void Leave(uint player)
    {
        var own = State;
        if (PlayersGuild is { Id: < First, Members.Count: 0 } empty)
        {
            own.Charters.Remove(empty.Id);
            own.LastFounded = Math.Max(own.LastFounded, empty.Id);
        }
        own.Guild = 0;
        own.Roles.Remove(player);
        own.Since.Remove(player);
    }
}
