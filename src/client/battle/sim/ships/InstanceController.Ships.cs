/*
 * Keeps the players, ships and other objects of the running map in step with the server's
 * messages. A player has to be known before a ship can be added: `OnSelf` and `OnJoin` add
 * players, `OnNewBoat` builds a ship for one of them, and later handlers reach it by its object id
 * or as the player's `ActiveBoat`. Sinking and removal are separate steps, so a wreck stays
 * registered until `OnRemoveBoat`. A message whose player or ship is unknown changes nothing for
 * it. On an arena map the player list is left alone by `OnSelf`, `OnJoin` and `OnLeave`.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Net;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Motion;
using Zorth.Rules.Net;
using Zorth.Rules.Tables;
using ShipPhysUpdate = Zorth.Rules.Motion.ShipPhysUpdate;
using Vector3 = System.Numerics.Vector3;

namespace Zorth.Client.Battle.Sim;

// Handles the server's messages about players and ships.
public sealed partial class InstanceController
{
    private const string FallbackHull = "ships/Shooter";

    private void OnShowMap(ShowMap message)
    {
        ShowMapReceived = true;
        Account.Current.IsMapShown = true;
    }

    private void OnSelf(Self message)
    {
        // In a harbour that is open already the message only corrects the clock.
        if (SelfReceived && PlayedMap.IsHub)
            return;
        // Set before the arena check, so it holds on arena maps too, where team and player are not
        // taken from the message.
        SelfReceived = true;
        if (PlayedMap.MapData?.Type == Data.MapType.Type.ARENA)
            return;
        // Needed before ships arrive: `OnNewBoat` compares teams to decide visibility, and `Boat`
        // compares them to choose its colours.
        PlayedMap.PlayerTeam = message.team;
        PlayedMap.ObservedTeam = message.team;
        AddPlayer(message.client_id, message.username, message.team, 0);
        // The stored setting is only switched off here. If the autopilot is allowed, the player's
        // own choice stays as it was.
        if (!Captain.IsAutoPilotAllowed)
            ZorthPrefs.SetBool("controls.copilot", false);
        ZorthPrefs.SetBool("controls.layout.copilotbutton.disallowed", !Captain.IsAutoPilotAllowed);
    }

    private void OnJoin(Join message)
    {
        if (PlayedMap.MapData?.Type != Data.MapType.Type.ARENA)
            AddPlayer(message.client_id, message.username, message.team, 0);
    }

    private void OnLeave(Leave message)
    {
        if (!m_players.TryGetValue(message.client_id, out var player))
        {
            Log.Warning($"Removing player who does not exist! ID: {message.client_id}");
            return;
        }
        if (PlayedMap.MapData?.Type == Data.MapType.Type.ARENA)
            return;
        // Raised before the removal, so that listeners can still look the player up by id.
        OnPlayerRemoved.Invoke(player);
        m_players.Remove(message.client_id);
    }

    /// <summary>
    /// Adds a ship in an order that matters: type and player, hit box, hull, weapon, sign,
    /// visibility. The checks, including the one for the template, come before the copy is made, so
    /// a rejected message leaves no half-built object in the scene.
    /// </summary>
    private void OnNewBoat(NewBoat message)
    {
        Log.Info($"Adding boat : '{message.boat_item}' | Skin : '{message.boat_skin_id}'");
        if (!m_players.TryGetValue(message.client_id, out var player))
        {
            Log.Warning($"Adding boat to player who does not exist! ID: {message.client_id}");
            return;
        }
        if (m_boats.ContainsKey(message.object_id))
        {
            Log.Warning($"Boat with ID {message.object_id} already exists for player {message.client_id}!");
            return;
        }
        if (BaseItemRow.GetRow<ShipRow>(message.boat_item) is not { } row)
        {
            Log.Warning($"Adding boat of a type that does not exist! Item: {message.boat_item}");
            return;
        }
        var own = message.client_id == PlayedMap.PlayerID;
        // The object is inactive until everything is set, so that its behaviours start with complete data.
        var template = ResourcesCache.Load<SceneObject>(own ? "PlayerBoat" : "RemoteBoat");
        if (template == null)
            return;
        var made = template.CopyDetached($"{player.Name} (ClientID: {message.client_id} ShipID: {message.object_id})");
        made.Active = false;
        Scenes.Add(made);
        made.Transform.Position = message.position?.ToEngine() ?? Vector3.Zero;
        made.Transform.LocalRotation = Maths.QuatAngleAxis(message.direction, Vector3.UnitY);
        var boat = made.Require<Boat>();

        boat.InitializeBoat(row);
        boat.Player = player;
        // The wait for a respawn is over. Listeners hear of it only at the end, when the ship is
        // complete.
        player.RespawnFrame = null;
        if (boat is PlayerBoat playerBoat)
        {
            playerBoat.InputDriven = m_simulationMode == SimulationMode.SimMode.INPUT_DRIVEN;
            playerBoat.SetInitialFrame(RealtimeConnection.Instance?.Frame ?? default);
        }
        // Must precede `SetMeshRoot`, which sizes the collider from the hit box. With centre Y 0.3
        // and extent Y 0.4, the top lies at 0.7, the bottom 0.1 below the origin, and the collider
        // is 0.8 high. If either vector is missing, the ship keeps its default box.
        if (message.hitbox is { centre: { } centre, extent: { } extent })
            boat.HitBox = new HitBox(centre.ToEngine(), extent.ToEngine());
        boat.SetMeshRoot(MakeHull(row));
        boat.ObjectId = message.object_id;
        // Otherwise it stays null, which `AddHealth` treats as the player's maximum.
        if (message.healthSpecified)
            boat.HP = message.health;

        m_boats[message.object_id] = boat;
        player.ActiveBoat = boat;
        if (own)
            CurrentPlayerBoat = boat as PlayerBoat;
        // Needs the hull, since the weapon model is attached to `MeshRoot`.
        if (message.weapon_item_idSpecified)
            boat.ChangeWeapon(message.weapon_item_id);
        boat.Get<IShipSign>()?.Initialize();
        // Activates the object that was made inactive above. For a player, a ship of the other
        // team stays inactive until `OnVisibilityGained`; an observer sees both teams at once.
        boat.SetVisible(PlayedMap.PlayerIsObserver || player.Team == PlayedMap.PlayerTeam);
        boat.SetSkin(message.boat_skin_id);
        OnBoatAdded.Invoke(boat);
        OnRespawnTimeChanged.Invoke(player);

        // Unknown hit points are null and compare as false, so only a ship reported with 0 or less
        // starts as a wreck. It gets no explosion, and the reason `INITIAL` tells listeners that
        // nobody has sunk it just now.
        if (boat.HP <= 0)
        {
            var place = message.position?.ToEngine() ?? Vector3.Zero;
            place.Y = SubdivisionWater.Instance?.Height(place.X, place.Z) ?? 0;
            boat.Kill(false, place, message.direction);
            OnPlayerDeath.Invoke(DeathReason.INITIAL, player, null, null);
        }
    }

    /// <summary>
    /// Returns a copy because the ship owns its hull: `SetMeshRoot` destroys the old one on
    /// replacement, which must not hit the loaded resource. The result is null if the fallback
    /// can't be loaded either, and `SetMeshRoot` accepts that.
    /// </summary>
    private static SceneObject? MakeHull(ShipRow row) =>
        (ResourcesCache.Load<SceneObject>(row.Prefab) ?? ResourcesCache.Load<SceneObject>(FallbackHull))?.CopyDetached();

    private void OnShipStatsData(ShipStatsData message)
    {
        if (!m_players.TryGetValue(message.id, out var player))
        {
            Log.Warning($"ShipStatsData received for player who does not exist! ID: {message.id}");
            return;
        }
        player.Speed = message.speed;
        player.Agility = message.agility;
        player.HP = message.hp;
        player.TurretAngularVelocity = message.turret_angular_velocity;
        player.MaxTurretAngulerVelocity = message.max_turret_angular_velocity;
        // Lowers the hit points to the new maximum but never raises them. With a maximum of 800, a
        // ship at 1000 drops to 800, one at 500 keeps 500, and one with unknown hit points gets
        // 800.
        if (player.ActiveBoat is { } boat)
            boat.HP = Math.Min(boat.HP ?? int.MaxValue, (int)message.hp);
    }

    private void OnRemoveBoat(RemoveBoat message)
    {
        if (!Find(message.object_id, "RemoveBoat", out var boat))
            return;
        // Raised while the ship is still registered and its object exists, so listeners can read
        // both.
        OnBoatRemoved.Invoke(boat);
        m_boats.Remove(message.object_id);
        // Compared first, because the player may have a newer ship by now, which must stay the
        // active one.
        if (boat.Player.ActiveBoat == boat)
            boat.Player.ActiveBoat = null;
        if (CurrentPlayerBoat == boat)
            CurrentPlayerBoat = null;
        if (!boat.KeepMeshOnRemove)
            boat.Object.Destroy();
    }

    private void OnActiveShipChanged(ActiveShipChanged message)
    {
        if (!m_players.TryGetValue(message.player, out var player))
        {
            Log.Warning($"ActiveShipChanged received for boat which does not exist! ID: {message.player}");
            return;
        }
        // A sunk ship is skipped, as a new hull would replace its wreck.
        if (player.ActiveBoat is not { Dead: false } boat)
            return;
        if (BaseItemRow.GetRow<ShipRow>(message.ship_item_id) is not { } row)
        {
            Log.Warning($"ActiveShipChanged received for a type that does not exist! Item: {message.ship_item_id}");
            return;
        }
        // Only the type, the hull and perhaps the weapon change. The ship keeps its object, id,
        // position and hit points, so it needn't be registered again.
        boat.InitializeBoat(row);
        boat.SetMeshRoot(MakeHull(row));
        if (message.weapon_item_idSpecified)
            boat.ChangeWeapon(message.weapon_item_id);
        OnActiveBoatChanged.Invoke(boat);
    }

    private void OnActiveWeaponChanged(ActiveWeaponChanged message)
    {
        if (m_players.TryGetValue(message.player, out var player))
            player.ActiveBoat?.ChangeWeapon(message.weapon_item_id);
        else
            Log.Warning($"ActiveWeaponChanged received for boat which does not exist! ID: {message.player}");
    }

    private void OnVisibilityGained(VisibilityGained message)
    {
        if (!Find(message.ship_id, "VisibilityGained", out var boat))
            return;
        boat.SetVisible(true);
        // Being shown doesn't depend on a state. The player's own ship has no predictor, so a
        // state sent along with it is ignored here.
        if (message.ship_phys_update is not { Length: > 0 } bytes || boat.Predictor == null || RealtimeConnection.Instance is not { } connection)
            return;
        var update = new ShipPhysUpdate();
        if (update.decode(bytes))
            boat.Predictor.OnPhysUpdate(update, connection.MakeFrame(message.timestamp), true);
    }

    private void OnVisibilityLost(VisibilityLost message)
    {
        if (Find(message.ship_id, "VisibilityLost", out var boat))
            boat.SetVisible(false);
    }

    private void OnHealthChangeMsg(HealthChange message)
    {
        m_boats.TryGetValue(message.object_id, out var target);
        // The charge may belong to another ship than the one that was hit. Without an id it is the
        // target's; with an unknown id it is dropped.
        var store = message.chargeback_ship_idSpecified ? m_boats.GetValueOrDefault(message.chargeback_ship_id) : target;
        // Done before the checks below, so the stored charge stays current outside a fight too,
        // and `ChargeBackCap` is up to date when it is read for the reflection.
        if (message is { chargeback_storedSpecified: true, chargeback_capSpecified: true })
            store?.SetChargeBackStorage(message.chargeback_stored, message.chargeback_cap);
        if (target == null || !PlayedMap.IsFighting)
            return;
        var source = message.source_playerSpecified ? m_players.GetValueOrDefault(message.source_player) : null;
        var isChargeBackReflect = message.is_reflect && source?.ActiveBoat?.ChargeBackCap > 1e-4f;
        var watched = WatchedBoat;
        // The null check matters: with neither a source nor a watched ship, both sides would be
        // null and count as equal. For a spectator, "self" is the player whose ship is followed.
        var sourceIsSelf = source != null && source == watched?.Player;
        if (OnHealthChange.HasListeners)
        {
            OnHealthChange.Invoke(new HealthChangeParams(target, message.amount, message.crit, message.source_playerSpecified, sourceIsSelf, target == watched,
                message.is_reflect, isChargeBackReflect));
        }
        // A hit by another player that changes nothing is shown as absorbed. Changes that players
        // cause to themselves are left out.
        if (message.amount == 0 && source != null && source != target.Player)
            ShowShielded(target, source);
        // Follows the event, so listeners to `OnHealthChange` still see the old hit points. The
        // amount is added, so damage is negative.
        target.AddHealth(message.amount, message.crit, sourceIsSelf, message.is_reflect, isChargeBackReflect);
    }

    /// <summary>Shows a flash on the side of a ship where its shield has absorbed a shot.</summary>
    private static void ShowShielded(Boat target, Player source)
    {
        var hull = (target.MeshRoot ?? target.Object).Transform;
        // Points towards the attacker, or along the hull's heading if the attacker has no living
        // ship.
        var way = source.ActiveBoat.IsAlive() ? source.ActiveBoat!.Transform.Position - hull.Position : hull.Forward;
        // The small Z part keeps the length above zero when both ships share the same X and Z; the
        // direction is then (0, 0, 1). For an offset of (3, 0, 4) it hardly matters: the result is
        // about (0.6, 0, 0.8).
        way = Vector3.Normalize(way with { Y = 0 } + 1e-4f * Vector3.UnitZ);
        // Attached to the ship's object and not to the hull, so that a change of hull doesn't
        // destroy the flash.
        Visuals.Show("ShieldHit", hull.Position + way * 0.8f + 0.6f * target.Height * Vector3.UnitY, way)?.SetParent(target.Object);
    }

    /// <summary>The player's ship, or the one that a spectator follows.</summary>
    private Boat? WatchedBoat => CurrentPlayerBoat ?? (PlayedMap.PlayerIsObserver ? ObservedBoat : null);

    private void OnShipDeath(ShipDeath message)
    {
        if (!Find(message.ship_id, "ShipDeath", out var boat))
            return;
        // Read before `Kill`, which moves the ship to its resting place. Without a position from
        // the server the wreck stays where the ship was shown, and the message's orientation is
        // then ignored as well.
        var state = boat.Predicted;
        var (place, heading) = message.position is { } position
            ? (new Vector3(position.x, 0, position.z), message.orientation)
            : (state.Position with { Y = 0 }, state.Orientation);
        boat.Kill(true, place, heading);
        // The ship sinks in any case; outside a fight only the report of the death is left out.
        if (!PlayedMap.IsFighting)
            return;
        OnPlayerDeath.Invoke(DeathReason.KILLED, boat.Player,
            message.source_playerSpecified ? m_players.GetValueOrDefault(message.source_player) : null,
            message.weapon_type_idSpecified ? message.weapon_type_id : null);
    }

    private void OnPlayerRespawnTime(PlayerRespawnTime message)
    {
        if (!m_players.TryGetValue(message.player_id, out var player))
        {
            Log.Warning($"Respawn time received for non-existent user id {message.player_id}");
            return;
        }
        // Stays set until `OnNewBoat` gives the player a ship again.
        player.RespawnFrame = message.frame_id;
        player.TotalRespawnFrames = message.total_framesSpecified ? message.total_frames : null;
        OnRespawnTimeChanged.Invoke(player);
    }

    private void OnRemoveObject(RemoveObject message)
    {
        // Looks up and unregisters in one step. An unknown id is ignored without a warning, unlike
        // in `Find`.
        if (m_objects.Remove(message.object_id, out var thing))
            thing.Destroy();
    }

    /// <summary>
    /// For handlers that can't go on without the ship; `message` only names the sender in the log.
    /// `OnHealthChangeMsg` does its own lookup, since it may have a charge to store for another
    /// ship even if the target is unknown.
    /// </summary>
    private bool Find(uint ship, string message, [System.Diagnostics.CodeAnalysis.NotNullWhen(true)] out Boat? boat)
    {
        if (m_boats.TryGetValue(ship, out boat))
            return true;
        Log.Warning($"{message} received for boat which does not exist! ID: {ship}");
        return false;
    }
}
