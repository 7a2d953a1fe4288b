/*
 * Passes emotes and likes between players on to the listeners of OnFleetCommand and
 * OnFleetCommandLike. The ids in a message are looked up first, so listeners get Player objects.
 */
using Zorth.Engine;
using Zorth.Proto;

namespace Zorth.Battle;

// What players tell each other in a battle.
public sealed partial class InstanceController
{
    private void OnEmote(Emote message)
    {
        if (!message.senderSpecified)
        {
            Log.Warning("Emote received without sender specified");
            return;
        }
        if (!m_players.TryGetValue(message.sender, out var sender))
        {
            Log.Warning($"Emote received for player which does not exist! ID: {message.sender}");
            return;
        }
        // Null means that no ship was named. A named ship must be in m_boats, and listeners get
        // its player, not the ship.
        Boat? target = null;
        if (message.target_boatSpecified && !m_boats.TryGetValue(message.target_boat, out target))
        {
            Log.Warning($"Emote received for boat which does not exist! ID: {message.target_boat}");
            return;
        }
        ShowFleetCommand(sender, target?.Player, message);
    }

    public void ShowFleetCommand(Player source, Player? target, Emote emote) => OnFleetCommand.Invoke(source, target, emote);

    /// <summary>
    /// Needs a known sender and a known liker; the sequence number is passed on unchanged.
    /// </summary>
    private void OnLikeEmote(LikeEmote message)
    {
        if (m_players.TryGetValue(message.sender, out var sender) && message.likerSpecified && m_players.TryGetValue(message.liker, out var liker))
            OnFleetCommandLike.Invoke(sender, liker, message.sequence);
    }
}
