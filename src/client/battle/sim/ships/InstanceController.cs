using Zorth.Client.Accounts;
using Zorth.Client.Net;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Maps;
using Zorth.Rules.Motion;
using Zorth.Rules.Walls;
using ShipPhysUpdate = Zorth.Rules.Motion.ShipPhysUpdate;

namespace Zorth.Client.Battle.Sim;

/// <summary>
/// Keeps the players and ships of the current map, be it the harbour, a battle or a tutorial. It updates them by the server's messages
/// and raises events for others. Every map's scene has one.
/// </summary>
public sealed partial class InstanceController : SingletonBehaviour<InstanceController>
{
    public static ZorthEvent<Player> OnPlayerAdded = new();

    /// <summary>Raised before a player is removed from the list. That never happens in an arena.</summary>
    public static ZorthEvent<Player> OnPlayerRemoved = new();

    public static ZorthEvent<Boat> OnBoatAdded = new();

    /// <summary>Raised before a ship is removed from the list.</summary>
    public static ZorthEvent<Boat> OnBoatRemoved = new();

    /// <summary>Raised when a ship was changed into another type.</summary>
    public static ZorthEvent<Boat> OnActiveBoatChanged = new();

    public static ZorthEvent<Player> OnRespawnTimeChanged = new();
    public static ZorthEvent<HealthChangeParams> OnHealthChange = new();

    /// <summary>Raised with the reason, the player whose ship was sunk, the player who sank it, and the id of the weapon's item.</summary>
    public static ZorthEvent<DeathReason, Player, Player?, uint?> OnPlayerDeath = new();

    private readonly Dictionary<uint, Player> m_players = [];
    private readonly Dictionary<uint, Boat> m_boats = [];
    private readonly Dictionary<uint, SceneObject> m_objects = [];

    /// <summary>The steering stick on the screen, which sets this itself.</summary>
    public static ISteeringStick? ActiveJoystick { get; set; }

    /// <summary>The ship that a spectator's camera follows; null for none.</summary>
    public static Boat? ObservedBoat { get; set; }

    /// <summary>For developers: whether the paths and collisions of shots are drawn.</summary>
    public static bool DbgProjectileSim { get; set; }

    /// <summary>Players by client id.</summary>
    public Dictionary<uint, Player> Players => m_players;

    /// <summary>Ships by the server's object id, wrecks included.</summary>
    public Dictionary<uint, Boat> Boats => m_boats;

    /// <summary>The map's file; null for a map without one.</summary>
    public MapFile? MapFile { get; private set; }

    /// <summary>The collider of the map's coasts; null in the harbour.</summary>
    public ShipCollider? ShipCollider { get; private set; }

    /// <summary>Whether the server has sent all players and ships, so that the map can be shown.</summary>
    public bool ShowMapReceived { get; private set; }

    public bool SelfReceived { get; private set; }

    public PlayerBoat? CurrentPlayerBoat { get; private set; }

    public GameObjectPool? FloatingDamagePool { get; set; }
    public GameObjectPool? FloatingHealPool { get; set; }

    /// <summary>The configuration of bots that the tutorial has chosen. It is sent with the request for a match.</summary>
    public string? TutorialBotConfiguration { get; set; }

    protected override void OnCreate()
    {
        base.OnCreate();
        MapFile = PlayedMap.MapData == null ? null : MapFiles.Load(PlayedMap.MapData.FileName);
        ListenToServer();
        if (PlayedMap.MapData?.Type == MapType.Type.ARENA)
        {
            var teams = PlayedMap.ArenaInfo?.teams ?? [];
            for (var team = 0; team < teams.Count; team++)
            {
                foreach (var player in teams[team].players)
                    AddPlayer(player.user_id, player.name, (uint)team, player.fleet_id);
            }
        }
        if (!PlayedMap.IsHub && MapFile != null)
            ShipCollider = MapSimulation.MakeCollider(MapFile);
        RealtimeConnection.Send(DailyMatches.MakeMapReady());
        // Messages that arrived while the map was loading are handled from now on.
        if (RealtimeConnection.Instance is { } connection)
            connection.DeferMessages = false;
    }

    private void ListenToServer()
    {
        this.Listen<ShowMap>(OnShowMap);
        this.Listen<Self>(OnSelf);
        this.Listen<Join>(OnJoin);
        this.Listen<Leave>(OnLeave);
        this.Listen<NewBoat>(OnNewBoat);
        this.Listen<ShipStatsData>(OnShipStatsData);
        this.Listen<RemoveBoat>(OnRemoveBoat);
        this.Listen<PhysUpdate>(OnPhysUpdate);
        this.Listen<ShipPhysUpdate>(OnShipPhysUpdate);
        this.Listen<InputLatency>(OnInputLatency);
        this.Listen<HealthChange>(OnHealthChangeMsg);
        this.Listen<ShipDeath>(OnShipDeath);
        this.Listen<VisibilityGained>(OnVisibilityGained);
        this.Listen<VisibilityLost>(OnVisibilityLost);
        this.Listen<RemoveObject>(OnRemoveObject);
        this.Listen<SimulationMode>(OnSimulationMode);
        this.Listen<SyncPhys>(OnSyncPhys);
        this.Listen<ActiveShipChanged>(OnActiveShipChanged);
        this.Listen<ActiveWeaponChanged>(OnActiveWeaponChanged);
        this.Listen<PlayerRespawnTime>(OnPlayerRespawnTime);
    }

    public void AddPlayer(uint id, string username, uint team, uint fleet)
    {
        if (m_players.TryGetValue(id, out var old))
            Log.Warning($"Player with ID {id} already exists! Old name: {old.Name} New name: {username}");
        var player = m_players[id] = new Player { ID = id, Name = username, Team = team, Fleet = fleet };
        if (PlayedMap.ArenaInfo?.teams.ElementAtOrDefault((int)team)?.players.Find(p => p.user_id == id) is { guild_tagSpecified: true } listed)
            player.GuildTag = listed.guild_tag;
        OnPlayerAdded.Invoke(player);
    }

    protected override void OnDestroy()
    {
        Account.Current.IsMapShown = false;
        base.OnDestroy();
    }

    /// <summary>Tells the server with which ship the player wants to return.</summary>
    public static void ChooseShip(uint index) => RealtimeConnection.Send(new ActiveShip { index = (int)index });
}
