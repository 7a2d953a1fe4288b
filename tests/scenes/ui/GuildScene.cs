/*
 * Prepares a harbour for scenes about guilds and makes the guild data they can show. Play
 * connects, adds the controllers, fills the purse and the inventory, opens the hub, and last calls
 * Visit, where a derived scene adds its own steps. Such steps reach the guild's view through Guild
 * and the front dialog through Top, and tap in them with ThenTapIn and ThenTapTop. The hub and the
 * object with the controllers live from Play to Close, so Guild can't be read before Play has set
 * the hub.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Items;
using Zorth.Client.Meta.Crews;
using Zorth.Client.Social.Friendships;
using Zorth.Client.Social.Guilds;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Net;
using Zorth.Rules.Tables;
using Group = Zorth.Data.Group;
using Roles = Zorth.Data.Group.MemberFlags;

namespace Zorth.Scenes;

/// <summary>The harbour of a captain who knows guilds.</summary>
public abstract class GuildScene : GameScene
{
    private static readonly string[] s_names = ["Hollis", "Old Tally", "Brisk", "Petra", "Wren", "Munk", "Aino", "Captain Longbeard", "Vexa", "Fenwick", "Nook", "Dunlin"];
    private static readonly string[] s_homes = ["FI", "NL", "NO", "PL", "IE", "DK", "FI", "SE", "DE", "GB", "FR", "ES"];

    private SceneObject m_world = null!;

    protected SceneObject Hub { get; private set; } = null!;

    protected SceneObject Guild => Hub.Find("Views/Guild")!;

    protected static ulong AddressOf(uint id) => new GroupAddress(Group.Type.Guild, id).Repr;

    /// <summary>
    /// The same index gives the same captain; names and homes start again after twelve. The country
    /// packs two letters with the first in the low byte: "FI" is 70 + (73 &lt;&lt; 8) = 18758.
    /// Infamy is divided in whole numbers: 4310 for 0, 34480 / 9 = 3831 for 1. The level is
    /// unsigned, so an index above 31 would wrap round.
    /// </summary>
    protected static MemberInfo Card(int i) => new()
    {
        id = 2000 + (uint)i,
        name = s_names[i % s_names.Length],
        country = s_homes[i % s_homes.Length][0] + ((uint)s_homes[i % s_homes.Length][1] << 8),
        captain_level = 31 - (uint)i,
        badge = (uint)i % 6,
        infamy = 4310 * 8 / (8 + (uint)i),
        flags = i == 0 ? (int)Roles.MEMBER_LEADER : i < 3 ? (int)Roles.MEMBER_OFFICER : 0,
    };

    /// <summary>
    /// Without a role the player is no member. With one he comes last, after the made-up captains,
    /// so 5 members and a role make a list of 6.
    /// </summary>
    internal static GroupInfo MakeGuild(uint id, int members, Roles? ownRole)
    {
        var guild = new GroupInfo
        {
            Group = AddressOf(id),
            capacity = 30,
            rating = 31840,
            rank = 12,
            last_rivalry_score = 16,
            rivalry_trophies_gold = 2,
            rivalry_trophies_silver = 5,
            has_rivalry_group = true,
            properties = new Group.Properties { name = "Tideborn", tag = "TIDE", description = "We sail at eight. Bring rum, stay for the songs.", flags = 0, minimum_infamy = 200 },
        };
        guild.members.AddRange(Enumerable.Range(0, members).Select(Card));
        if (ownRole is { } role)
            guild.members.Add(new MemberInfo { id = PlayedMap.PlayerID, name = "Marlow", country = 'S' + ('E' << 8), captain_level = 17, badge = 2, infamy = 1284, flags = (int)role });
        return guild;
    }

    protected sealed override void Play()
    {
        Connect();
        Listen<GroupController>();
        Listen<SocialController>();
        m_world = SceneObject.Create("Instance");
        var inventory = m_world.AddComponent<InventoryController>();
        m_world.AddComponent<CrewController>();
        m_world.AddComponent<EventController>();
        m_world.AddComponent<QuestsController>();
        m_world.AddComponent<RaffleController>();
        m_world.AddComponent<RivalryController>();
        foreach (var type in Enum.GetValues<ResourceType.Type>().Distinct())
            ZorthResources.Set(type, 1240);
        // This has to follow the loop, which would set it back to 1240.
        ZorthResources.Set(ResourceType.Type.SC_GUILD, 64);
        (Captain.Level, Captain.XP, Captain.Infamy) = (17, 7820, 1284);
        var owned = new Inventory { slots = 60 };
        owned.items.Add(new Item { transient_id = 1, type = BaseItemRow.GetRow<BaseItemRow>("SHIP_SHOOTER")!.ID, context = 0, index = -2 });
        inventory.Receive(owned);
        Hub = OpenHub();
        Visit();
    }

    /// <summary>
    /// Guild is found through Hub, so it has to be put away before the hub is destroyed.
    /// </summary>
    internal override void Close()
    {
        Guild.Active = false;
        Hub.DestroyNow();
        m_world.DestroyNow();
        base.Close();
    }

    protected abstract void Visit();

    protected static SceneObject Top(string path) => DialogManager.Instance!.TopMostDialog!.Object.Find(path) ?? throw new InvalidOperationException($"There is no {path}");

    /// <summary>
    /// The label is what follows the last slash: "Foot/Join" gives "tap Join", and a path without a
    /// slash is taken whole. The path is looked up when the step runs, so it may name something
    /// that an earlier step brings.
    /// </summary>
    protected void ThenTapIn(string path, float seconds = 0.4f) =>
        Then("tap " + path[(path.LastIndexOf('/') + 1)..], () => Tap(Guild.Find(path) ?? throw new InvalidOperationException($"There is no {path}")), seconds);

    protected void ThenTapTop(string path, float seconds = 0.4f) => Then("tap " + path[(path.LastIndexOf('/') + 1)..], () => Tap(Top(path)), seconds);
}
