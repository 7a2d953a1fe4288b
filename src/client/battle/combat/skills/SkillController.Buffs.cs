/*
 * Subscribes to the server's buff messages and hands them to BuffSystem, checking a new buff
 * against the known skills and ships first, while changes and endings go straight on by the buff's
 * id.
 */
using Zorth.Client.Battle.Sim;
using Zorth.Client.Net;
using Zorth.Engine;
using Zorth.Proto;

namespace Zorth.Client.Battle.Combat;

// Passes the server's messages about buffs on to the buff system.
public sealed partial class SkillController
{
    private void ListenToBuffs()
    {
        this.Listen<NewBuff>(OnNewBuff);
        this.Listen<BuffDurationChanged>(OnBuffDurationChanged);
        this.Listen<BuffEnded>(OnBuffEnded);
    }

    private void OnNewBuff(NewBuff message)
    {
        // Without a source player the target counts as the source.
        if (!m_skills.ContainsKey(message.source_playerSpecified ? message.source_player : message.target_player))
        {
            Log.Error($"OnNewBuff received for player before OnSkillData!\nEffect ID: {message.effect_id}");
            return;
        }
        if (Find(message.target_player)?.ActiveBoat is not { } target)
        {
            Log.Warning($"NewBuff received for a player without a ship! ID: {message.target_player}");
            return;
        }
        // BuffSystem takes an end, not a duration: a start of 1000 and a duration of 90 give 1090.
        // Without a duration the end stays null.
        uint? end = message.durationSpecified ? message.start_time + message.duration : null;
        BuffSystem.Instance?.NewBuff(message.id, message.effect_id, message.start_time, end, target);
    }

    private void OnBuffDurationChanged(BuffDurationChanged message) => BuffSystem.Instance?.BuffDurationChanged(message.id, message.end_time);

    private void OnBuffEnded(BuffEnded message) => BuffSystem.Instance?.BuffRemoved(message.id);
}
