/*
 * Tracks each team's flag from server messages and places the team bases when the match starts. A
 * flag's state is created by the first message that needs it, then moves between idle, carried,
 * lost and removed; a later CreateFlag makes a lost or removed flag idle again. The handlers
 * update the state and the flag object before they raise the static events, so listeners can read
 * the new situation from Flags.
 */
using Zorth.Client.Battle.Sim;
using Zorth.Client.Net;
using Zorth.Engine;
using Zorth.Proto;

namespace Zorth.Client.Battle.Combat;

// The bases and flags of the teams.
public sealed partial class ArenaController
{
    public sealed class FlagState
    {
        public enum Status
        {
            IDLE,
            ON_PLAYER,
            REMOVED,
            LOST,
        }

        public Status State;
        /// <summary>
        /// RemoveFlag messages are matched by this id. It is 0 while the flag is known only from a
        /// carrier.
        /// </summary>
        public uint ObjectID;
        /// <summary>
        /// Null when the template is missing or has no IFlag; the state is tracked all the same.
        /// </summary>
        public IFlag? Flag;
        public bool InBase;
    }

    public static ZorthEvent<IFlag> OnNewFlag = new();

    // These events are raised with the player's id and the flag's team.
    public static ZorthEvent<uint, uint> PlayerHasFlag = new();
    public static ZorthEvent<uint, uint> PlayerLostFlag = new();
    public static ZorthEvent<uint, uint> PlayerCapturedFlag = new();
    public static ZorthEvent<uint, uint> PlayerReturnedFlag = new();
    public static ZorthEvent<uint, uint> PlayerDroppedFlag = new();

    /// <summary>Raised with a team whose flag is back in its base.</summary>
    public static ZorthEvent<uint> FlagInBase = new();

    private readonly Dictionary<uint, SceneObject> m_teamBases = [];
    /// <summary>
    /// Entries stay for the whole match, even for removed flags, so that their objects can be used
    /// again.
    /// </summary>
    private readonly Dictionary<uint, FlagState> m_teamFlags = [];

    public IReadOnlyDictionary<uint, SceneObject> TeamBases => m_teamBases;

    public IReadOnlyDictionary<uint, FlagState> Flags => m_teamFlags;

    /// <summary>
    /// OnCreate calls this only in an arena; elsewhere it returns before it gets here.
    /// </summary>
    private void ListenToFlags()
    {
        this.Listen<CreateFlag>(OnCreateFlag);
        this.Listen<RemoveFlag>(OnRemoveFlag);
        this.Listen<Proto.PlayerHasFlag>(OnPlayerHasFlag);
        this.Listen<Proto.PlayerLostFlag>(OnPlayerLostFlag);
        this.Listen<FlagReturned>(OnFlagReturned);
    }

    // Not static: only an instance's handler is removed after the battle.
    private void OnFlagReturned(FlagReturned message) => PlayerReturnedFlag.Invoke(message.player_id, message.team);

    protected override void OnStart()
    {
        foreach (var place in PlayedMap.CurrentMap?.team_bases ?? [])
        {
            if (ResourcesCache.Load<SceneObject>("TeamBase") is not { } template)
                return;
            // The copy gets its position, radius and team before it is activated and joins the
            // scene.
            var made = template.CopyDetached($"Base (Team {place.team})");
            made.Transform.LocalPosition = new System.Numerics.Vector3(place.position_x, 0, place.position_y);
            if (made.Get<ITeamBase>() is { } settings)
                (settings.Radius, settings.Team) = (place.radius, place.team);
            made.Active = true;
            made.SetParent(Object.Parent);
            m_teamBases[place.team] = made;
        }
    }

    /// <summary>
    /// Stores the state before raising OnNewFlag, so that a listener already finds the team in
    /// Flags. The state is still IDLE then, even if the caller is about to mark the flag as
    /// carried.
    /// </summary>
    private FlagState NewFlag(uint team, float x, float z, uint id, bool inBase)
    {
        IFlag? flag = null;
        if (ResourcesCache.Load<SceneObject>("Flag")?.CopyDetached() is { } made)
        {
            flag = made.Get<IFlag>();
            flag?.Prepare(x, z, team);
            made.Active = true;
            Scenes.Add(made);
        }
        var state = m_teamFlags[team] = new FlagState { ObjectID = id, Flag = flag, InBase = inBase };
        if (flag != null)
            OnNewFlag.Invoke(flag);
        return state;
    }

    private void OnCreateFlag(CreateFlag message)
    {
        var place = new System.Numerics.Vector3(message.position!.x, 0, message.position.y);
        // Three cases: an unknown team gets a new flag, a removed or lost flag is revived under
        // its new id, and an idle or carried one only has InBase updated.
        if (!m_teamFlags.TryGetValue(message.team, out var state))
        {
            state = NewFlag(message.team, place.X, place.Z, message.object_id, message.in_base);
        }
        else if (state.State is FlagState.Status.REMOVED or FlagState.Status.LOST)
        {
            if (state.Flag is { } flag)
            {
                flag.TargetPosition = place;
                // A flag that was dropped moves there smoothly, unless it returns to its base.
                if (state.State == FlagState.Status.REMOVED || message.in_base)
                    flag.Object.Transform.Position = place;
            }
            (state.State, state.ObjectID) = (FlagState.Status.IDLE, message.object_id);
        }
        state.InBase = message.in_base;
        // Raised for a new flag as well, not only for one that returns.
        if (message.in_base)
            FlagInBase.Invoke(message.team);
    }

    private void OnRemoveFlag(RemoveFlag message)
    {
        // Only marks the state. The object stays in the scene until OnCreateFlag moves it, and an
        // unknown id is ignored.
        if (m_teamFlags.Values.FirstOrDefault(f => f.ObjectID == message.object_id) is { } state)
            state.State = FlagState.Status.REMOVED;
    }

    private static Boat? ShipOf(uint player) => InstanceController.Instance?.Players.GetValueOrDefault(player)?.ActiveBoat;

    private void OnPlayerHasFlag(Proto.PlayerHasFlag message)
    {
        if (ShipOf(message.player_id) is not { } boat)
            return;
        var place = boat.Transform.Position;
        // A carrier can be reported before any CreateFlag for that team. The flag is then made at
        // the ship's position with id 0, and the next CreateFlag after it is lost supplies the
        // real id.
        var state = m_teamFlags.GetValueOrDefault(message.team) ?? NewFlag(message.team, place.X, place.Z, 0, false);
        boat.SetFlag(state.Flag?.Object);
        state.Flag?.AnchoredTo = boat.Transform;
        (state.State, state.InBase) = (FlagState.Status.ON_PLAYER, false);
        PlayerHasFlag.Invoke(message.player_id, message.team);
    }

    private void OnPlayerLostFlag(Proto.PlayerLostFlag message)
    {
        // Without an active ship or a known flag nothing changes and no event is raised.
        if (ShipOf(message.player_id) is not { } boat || !m_teamFlags.TryGetValue(message.team, out var state))
            return;
        boat.SetFlag(null);
        // Released from the ship, the flag is free to move to its TargetPosition, which the next
        // CreateFlag sets.
        state.Flag?.AnchoredTo = null;
        (state.State, state.InBase) = (FlagState.Status.LOST, message.capture);
        // Each loss raises two events: this one, then either captured or dropped. A capture also
        // counts as in base at once, while FlagInBase waits for the CreateFlag message.
        PlayerLostFlag.Invoke(message.player_id, message.team);
        (message.capture ? PlayerCapturedFlag : PlayerDroppedFlag).Invoke(message.player_id, message.team);
    }
}
