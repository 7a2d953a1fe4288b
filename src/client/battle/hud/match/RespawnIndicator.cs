/*
 * Counts down to a respawn frame of the battle clock, with a number, a ring and an optional sound.
 * The frame and the length of the wait reach it through Take, either from Prepare or from the
 * respawn event. OnUpdate compares them with the current frame on each update and draws the
 * result. OnEnable resets the display and switches the object off where the rules have no
 * respawns.
 */
using System.Globalization;
using Zorth.Client.Audio;
using Zorth.Client.Battle.Combat;
using Zorth.Client.Battle.Sim;
using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Battle.Hud;

/// <summary>Shows the countdown until a player gets the next ship: this client's player, unless another one is set.</summary>
public sealed class RespawnIndicator : Behaviour
{
    /// <summary>A ring that empties during the countdown.</summary>
    [Bound] private Image m_background = null!;
    [Bound] private Label m_countdown = null!;
    [Bound] private bool m_playSound;
    private uint m_respawnFrame, m_totalRespawnFrames, m_showThreshold;
    private uint? m_playerID;
    private int m_time, m_oldTime, m_shown;

    public void Prepare(uint playerID)
    {
        m_playerID = playerID;
        if (InstanceController.Instance?.Players.GetValueOrDefault(playerID) is { } player)
            Take(player);
    }

    private void Take(InstanceController.Player player)
    {
        // Without a respawn frame the 0 is never above the clock, which hides the ring. A missing
        // total keeps the earlier one, such as that of the rules.
        m_respawnFrame = player.RespawnFrame ?? 0;
        m_totalRespawnFrames = player.TotalRespawnFrames ?? m_totalRespawnFrames;
    }

    protected override void OnEnable()
    {
        this.Listen(InstanceController.OnRespawnTimeChanged, OnRespawnTimeChanged);
        m_background.Object.Active = false;
        m_time = m_oldTime = m_shown = 0;
        m_showThreshold = StaticData.GetConfigUIntOrDefault("SHOW_RESPAWN_TIMER_THRESHOLD", 0);
        if (PlayedMap.ArenaRules is { respawns: true } rules)
            m_totalRespawnFrames = rules.respawn_timer;
        else
            Object.Active = false;
    }

    private void OnRespawnTimeChanged(InstanceController.Player player)
    {
        if (player.ID == (m_playerID ?? PlayedMap.PlayerID))
            Take(player);
    }

    protected override void OnUpdate()
    {
        var now = BattleClock.Frame.Id;
        var visible = m_respawnFrame > now && SelectShipCombat.Instance?.ShipsAvailable() != false
            && ArenaController.Instance is { IsBattleState: true } && m_totalRespawnFrames >= m_showThreshold;
        m_background.Object.Active = visible;
        if (!visible)
            return;
        // Can't wrap below zero, since being visible requires a respawn frame after now.
        var left = m_respawnFrame - now;
        m_time = (int)Math.Round(left / (double)Frames.PerSecond, MidpointRounding.ToEven);
        // With 0.4 seconds left the time rounds to 0, but the label stays at 1.
        if (m_shown != Math.Max(m_time, 1))
            m_countdown.Text = (m_shown = Math.Max(m_time, 1)).ToString(CultureInfo.InvariantCulture);
        m_background.Fill = left / (float)m_totalRespawnFrames;
        if (!m_playSound || m_time == m_oldTime)
            return;
        // Remembering the last second in m_oldTime makes each of 3, 2 and 1 sound once.
        if (m_time is 1 or 2 or 3)
            AudioPlayerWrapper.PostEvent(AudioSettings.Instance?.BattleStartCountdownEvent);
        m_oldTime = m_time;
    }
}
