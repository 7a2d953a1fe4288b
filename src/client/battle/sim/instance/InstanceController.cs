using System.Collections;
using Zorth.Audio;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Meta;
using Zorth.Net;
using Zorth.Platform;
using Zorth.Proto;
using Zorth.Tables;

namespace Zorth.Battle;

/// <summary>
/// The client's model of the map that the player is in: harbour, battle or tutorial. The server drives it by messages,
/// everybody else follows its events. One stands in every map scene.
/// </summary>
public sealed partial class InstanceController : SingletonBehaviour<InstanceController>
{
    private const int UsualTrails = 5;

    /// <summary>So many fingers, or the key C, set a spectator's camera free.</summary>
    private const int FlightFingers = 7;

    private readonly Dictionary<uint, Player> m_players = [];
    private readonly Dictionary<uint, Boat> m_boats = [];
    private readonly Dictionary<uint, SceneObject> m_objects = [];
    private FlightMode? m_flightMode;
    private bool m_flightModePressed;

    /// <summary>Players by client id.</summary>
    public Dictionary<uint, Player> Players => m_players;

    /// <summary>Ships by the server's object id, wrecks included.</summary>
    public Dictionary<uint, Boat> Boats => m_boats;

    /// <summary>The map's file; null for a map without one.</summary>
    public MapFile? MapFile { get; private set; }

    /// <summary>The map's coasts; null in the harbour.</summary>
    public ShipCollider? ShipCollider { get; private set; }

    /// <summary>The server has shown the map to the player.</summary>
    public bool ShowMapReceived { get; private set; }

    public bool SelfReceived { get; private set; }

    public PlayerBoat? CurrentPlayerBoat { get; private set; }

    public GameObjectPool? FloatingDamagePool { get; set; }
    public GameObjectPool? FloatingHealPool { get; set; }

    /// <summary>The bots that the tutorial chose; matchmaking sends it along.</summary>
    public string? TutorialBotConfiguration { get; set; }

    protected override void OnCreate()
    {
        base.OnCreate();
        MapFile = MapData == null ? null : MapFiles.Load(MapData.FileName);
        if (!IsHub)
            m_flightMode = Object.Parent?.GetInChildren<FlightMode>(true);
        Object.AddComponent<CombatAudioEventController>();
        Listen();
        if (MapData?.Type == MapType.Type.ARENA)
        {
            var teams = ArenaInfo?.teams ?? [];
            for (var team = 0; team < teams.Count; team++)
            {
                foreach (var player in teams[team].players)
                    AddPlayer(player.user_id, player.name, (uint)team, player.fleet_id);
            }
        }
        if (!IsHub)
        {
            PreloadCombatAssets();
            if (MapFile != null)
                ShipCollider = MapSimulation.MakeCollider(MapFile);
        }
        RealtimeConnection.Send(DailyMatches.MakeMapReady());
        // What the server sent since the map began to load comes with the next delivery.
        if (RealtimeConnection.Instance is { } connection)
            connection.DeferMessages = false;
        if (MapData?.Type is MapType.Type.ARENA or MapType.Type.TUTORIAL)
        {
            Object.AddComponent<FPSAnalytics>();
            Object.AddComponent<LatencyAnalytics>();
        }
    }

    // Listeners hear a message in this order when several are there for one type.
    private void Listen()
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
        ListenToBuffs();
        this.Listen<ShipDeath>(OnShipDeath);
        this.Listen<VisibilityGained>(OnVisibilityGained);
        this.Listen<VisibilityLost>(OnVisibilityLost);
        ListenToSkills();
        ListenToDebug();
        this.Listen<RemoveObject>(OnRemoveObject);
        this.Listen<SimulationMode>(OnSimulationMode);
        this.Listen<SyncPhys>(OnSyncPhys);
        this.Listen<ActiveShipChanged>(OnActiveShipChanged);
        this.Listen<ActiveWeaponChanged>(OnActiveWeaponChanged);
        this.Listen<Emote>(OnEmote);
        this.Listen<LikeEmote>(OnLikeEmote);
        this.Listen<PlayerRespawnTime>(OnPlayerRespawnTime);
    }

    /// <summary>Reads what a battle may need before it begins, so that no shot has to wait for a file.</summary>
    public static void PreloadCombatAssets()
    {
        IEnumerable<string?> names = StaticData.Effects.Data.Select(row => row.Visual)
            .Concat(StaticData.Projectiles.Data.Select(row => row.Visual))
            .Concat(StaticData.Ships.Data.SelectMany(row => (string?[])[row.Prefab, row.DeadPrefab, row.DeathEffect]))
            .Concat(StaticData.Skills.Data.Select(row => string.IsNullOrEmpty(row.AimingVisualization) ? null : "battle/aiming/" + row.AimingVisualization))
            .Concat(StaticData.Items.Data.Select(row => row.Prefab))
            .Concat(["BuffIcon", "BuffIconIndicator", "ChargeBackShield", "effects/ChargeBack"]);
        foreach (var name in names)
            ResourcesCache.Load<SceneObject>(name);
        // What doesn't say when it ends does so with its particles.
        foreach (var row in StaticData.Effects.Data)
        {
            if (ResourcesCache.Load<SceneObject>(row.Visual) is { } effect && effect.Get<EndsWithParticles>() == null && effect.Get<EffectBehaviour>() == null)
                effect.AddComponent<EffectBehaviour>();
        }
        CannonTrailPool.Reserve(UsualTrails);
    }

    /// <summary>Forgets them again.</summary>
    public static void ReleaseCombatAssets()
    {
        ResourcesCache.Clear();
        CannonTrailPool.Clear();
    }

    public void AddPlayer(uint id, string username, uint team, uint fleet)
    {
        if (m_players.TryGetValue(id, out var old))
            Log.Warning($"Player with ID {id} already exists! Old name: {old.Name} New name: {username}");
        var player = m_players[id] = new Player { ID = id, Name = username, Team = team, Fleet = fleet };
        if (ArenaInfo?.teams.ElementAtOrDefault((int)team)?.players.Find(p => p.user_id == id) is { guild_tagSpecified: true } listed)
            player.GuildTag = listed.guild_tag;
        OnPlayerAdded.Invoke(player);
    }

    protected override void OnStart() => StartRoutine(FreeSkillsWhenShown());

    private IEnumerator FreeSkillsWhenShown()
    {
        while (!ShowMapReceived)
            yield return null;
        foreach (var player in m_players.Values)
            player.GlobalCooldown.ResetCooldowns();
    }

    protected override void OnUpdate()
    {
        if (PlayerIsObserver && m_flightMode != null)
            ToggleFlight(m_flightMode, Input.Touches.Count >= FlightFingers || Input.IsDown(Key.C));
    }

    private void ToggleFlight(FlightMode flight, bool pressed)
    {
        if (pressed && !m_flightModePressed)
            flight.EnableFlightMode(!flight.Object.Active);
        m_flightModePressed = pressed;
    }

    protected override void OnDestroy()
    {
        Account.Current.IsMapShown = false;
        base.OnDestroy();
        ReleaseCombatAssets();
    }
}
