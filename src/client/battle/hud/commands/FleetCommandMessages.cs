/*
 * Adds a line for each command from the observed team and remembers it by sender and sequence
 * number. A later like names the same pair, which is how it finds its command; it is then logged
 * and recorded. When the observed team changes, the lines are removed but the history stays.
 */
using Zorth.Client.Battle.Combat;
using Zorth.Client.Battle.Sim;
using Zorth.Engine;

namespace Zorth.Client.Battle.Hud;

/// <summary>Lists the commands that the players of the team give each other.</summary>
public sealed class FleetCommandMessages : Behaviour
{
    /// <summary>
    /// Pairs the number with the sender, so that equal numbers from two players stay apart.
    /// </summary>
    private readonly record struct FCKey(uint Sender, uint Sequence);

    private sealed record Emote(FleetCommandMessage Message, InstanceController.Player Source, InstanceController.Player? Target, Proto.Emote.Action Action)
    {
        public readonly List<InstanceController.Player> Likes = [];
    }

    [Bound] private SceneObject m_fleetCommandMessagePrefab = null!;
    private readonly Dictionary<FCKey, Emote> m_fleetCommandHistory = [];

    protected override void OnEnable()
    {
        this.Listen(FleetCommandController.OnFleetCommand, OnFleetCommand);
        this.Listen(FleetCommandController.OnFleetCommandLike, OnFleetCommandLike);
        this.Listen(PlayedMap.OnObservedTeamChanged, Object.DestroyChildren);
    }

    private void OnFleetCommand(InstanceController.Player source, InstanceController.Player? target, Proto.Emote emote)
    {
        if (source.Team != PlayedMap.ObservedTeam)
            return;
        var message = HUDMessage.Add<FleetCommandMessage>(m_fleetCommandMessagePrefab, Object);
        m_fleetCommandHistory[new FCKey(source.ID, emote.sequence)] = new Emote(message, source, target, emote.action);
        message.Prepare(source, target, emote);
    }

    private void OnFleetCommandLike(InstanceController.Player sender, InstanceController.Player liker, uint sequence)
    {
        // Ignores likes for commands that were never listed, such as another team's, second likes
        // from the same player, and likes of one's own command.
        if (!m_fleetCommandHistory.TryGetValue(new FCKey(sender.ID, sequence), out var emote) || emote.Likes.Contains(liker) || liker == emote.Source)
            return;
        // Logged before the like is added, so the first one reports 0.
        Log.Info($"{liker.Name} ({liker.ID}) liked {sender.Name} ({sender.ID})'s emote {emote.Action} (sequence {sequence}, had {emote.Likes.Count} likes)");
        emote.Likes.Add(liker);
    }
}
