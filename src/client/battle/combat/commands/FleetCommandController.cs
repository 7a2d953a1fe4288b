using Zorth.Client.Battle.Sim;
using Zorth.Client.Net;
using Zorth.Engine;
using Zorth.Proto;

namespace Zorth.Client.Battle.Combat;

/// <summary>The commands that a side's players give each other, the own ones as soon as they are given.</summary>
public sealed class FleetCommandController : SingletonBehaviour<FleetCommandController>
{
    /// <summary>Sender, player meant, and the command.</summary>
    public static ZorthEvent<InstanceController.Player, InstanceController.Player?, Emote> OnFleetCommand = new();

    /// <summary>Sender, who liked it, and the command's number.</summary>
    public static ZorthEvent<InstanceController.Player, InstanceController.Player, uint> OnFleetCommandLike = new();

    protected override void OnCreate()
    {
        base.OnCreate();
        this.Listen<Emote>(OnEmote);
        this.Listen<LikeEmote>(OnLikeEmote);
    }

    /// <summary>Gives a command; an attack without a player means whom the own ship aims at.</summary>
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
        // Films have the calls of both sides.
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
