using Zorth.Client.Battle.Sim;
using Zorth.Client.Net;
using Zorth.Engine;
using Zorth.Proto;

namespace Zorth.Client.Battle.Combat;

/// <summary>Sends and receives the commands that the players of a team give each other.</summary>
public sealed class FleetCommandController : SingletonBehaviour<FleetCommandController>
{
    /// <summary>Raised with the sender, the player whom the command is about, and the command. The player's own commands are raised at once.</summary>
    public static ZorthEvent<InstanceController.Player, InstanceController.Player?, Emote> OnFleetCommand = new();

    /// <summary>Raised with the command's sender, the player who liked it, and the command's number.</summary>
    public static ZorthEvent<InstanceController.Player, InstanceController.Player, uint> OnFleetCommandLike = new();

    protected override void OnCreate()
    {
        base.OnCreate();
        this.Listen<Emote>(OnEmote);
        this.Listen<LikeEmote>(OnLikeEmote);
    }

    /// <summary>Sends a command. An attack without a player is about the current target.</summary>
    public static void SendFleetCommand(Emote.Action action, InstanceController.Player? player)
    {
        if (InstanceController.Instance?.Players.GetValueOrDefault(PlayedMap.PlayerID) is not { } own)
            return;
        var emote = new Emote { action = action, sequence = BattleClock.Frame.Id };
        var boat = player?.ActiveBoat;
        if (player == null && action == Emote.Action.ATTACK && Aiming.Instance?.GetTargeting() is { } targeting)
        {
            static Boat? Enemy(Boat? ship) => ship?.Player.Team != PlayedMap.PlayerTeam ? ship : null;
            boat = Enemy(targeting.CurrentTarget) ?? Enemy(targeting.OfferedTarget);
            player = boat?.Player;
        }
        if (boat != null)
            emote.target_boat = boat.ObjectId;
        RealtimeConnection.Send(emote, Proto.Channel.Semantic.Combat);
        OnFleetCommand.Invoke(own, player, emote);
    }

    private void OnEmote(Emote message)
    {
        if (!message.senderSpecified)
        {
            Log.Warning("Emote received without sender specified");
            return;
        }
        if (InstanceController.Instance is not { } ships || !ships.Players.TryGetValue(message.sender, out var sender))
        {
            Log.Warning($"Emote received for player which does not exist! ID: {message.sender}");
            return;
        }
        // Replays contain the commands of both teams.
        if (sender.Team != PlayedMap.PlayerTeam)
            return;
        Boat? target = null;
        if (message.target_boatSpecified && !ships.Boats.TryGetValue(message.target_boat, out target))
        {
            Log.Warning($"Emote received for boat which does not exist! ID: {message.target_boat}");
            return;
        }
        OnFleetCommand.Invoke(sender, target?.Player, message);
    }

    private void OnLikeEmote(LikeEmote message)
    {
        if (InstanceController.Instance is { } ships && ships.Players.TryGetValue(message.sender, out var sender)
            && message.likerSpecified && ships.Players.TryGetValue(message.liker, out var liker))
            OnFleetCommandLike.Invoke(sender, liker, message.sequence);
    }
}
