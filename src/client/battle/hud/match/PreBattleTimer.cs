/*
 * An arena state message starts or stops the counting, and each update in between works out the
 * remaining time afresh from ArenaController. Count does the rest: it hides the root at zero,
 * writes the number when it changes, plays the ticks and reports a time out of bounds.
 */
using System.Globalization;
using Zorth.Client.Audio;
using Zorth.Client.Battle.Combat;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Net;
using Zorth.Client.Platform;
using Zorth.Engine;
using Zorth.Rules.Match;
using Zorth.Rules.Tables;
using Phase = Zorth.Proto.ArenaState.State;

namespace Zorth.Client.Battle.Hud;

/// <summary>Shows the countdown to the battle, with a sound for each of the last seconds.</summary>
public sealed class PreBattleTimer : Behaviour
{
    /// <summary>A longer countdown than this, in seconds, is reported as an error.</summary>
    private const float MaxSeconds = 5;

    [Bound] private SceneObject m_root = null!;
    [Bound] private Label m_text = null!;
    private Phase m_previousState;
    private bool m_failAnalyticsSent;
    private float m_hideTimeBuffer;
    private bool m_isCounting;
    /// <summary>
    /// The number last shown, and how often it has changed since the countdown began. Zero changes
    /// make Count write the text even though the number equals m_last.
    /// </summary>
    private int m_last, m_changes;

    protected override void OnEnable()
    {
        m_hideTimeBuffer = StaticData.GetConfigFloatOrDefault("SHIP_SELECT_UI_HIDING_TIME_BUFFER", 1);
        // Without an ArenaController the root stays as it is until the first message.
        if (ArenaController.Instance is { IsPreBattleState: false })
            m_root.Active = false;
        this.Listen<Proto.ArenaState>(OnArenaState);
    }

    private void OnArenaState(Proto.ArenaState message)
    {
        m_root.Active = m_isCounting = message.state == Phase.PRE_BATTLE;
        if (m_isCounting)
        {
            (m_last, m_changes) = (Shown, 0);
            Count();
        }
        else if (message.state == Phase.BATTLE && m_previousState == Phase.PRE_BATTLE)
        {
            // Played only on the step from the countdown to the battle, so a repeated BATTLE
            // message is silent.
            AudioPlayerWrapper.PostEvent(AudioSettings.Instance?.BattleStartEvent);
        }
        m_previousState = message.state;
    }

    /// <summary>Seconds until the countdown ends. If players choose their ships, that is a little earlier than the battle's start.</summary>
    public float TimeRemaining() => (ArenaController.Instance?.TimeRemaining ?? 0) - (PlayedMap.ArenaRules.ShipSelect() ? m_hideTimeBuffer : 0);

    /// <summary>
    /// Rounded up and never below 1: 2.3 seconds show as 3, and a time that has run out as 1.
    /// </summary>
    private int Shown => Math.Max((int)MathF.Ceiling(TimeRemaining()), 1);

    protected override void OnUpdate()
    {
        if (m_isCounting && m_text.Object.ActiveInScene)
            Count();
    }

    private void Count()
    {
        var left = TimeRemaining();
        if (m_root.Active && MathF.Ceiling(left) < 1)
            m_root.Active = false;
        var shown = Shown;
        if (shown != m_last || m_changes == 0)
            m_text.Text = shown.ToString(CultureInfo.InvariantCulture);
        if (shown != m_last)
        {
            // The first change is silent. From 5, the sounds come at 3, 2 and 1; from 3, only at
            // 1.
            if (shown <= 3 && m_changes >= 1)
                AudioPlayerWrapper.PostEvent(AudioSettings.Instance?.BattleStartCountdownEvent);
            m_last = shown;
            m_changes++;
        }
        // Sent once at most in the life of this object, since the flag is never cleared. Small
        // negative values down to -1 are tolerated.
        if (!m_failAnalyticsSent && left is (< -1 or > MaxSeconds))
        {
            m_failAnalyticsSent = true;
            Analytics.Log("pre_battle_timer_oob", new Dictionary<string, string> { ["time"] = left.ToString(CultureInfo.InvariantCulture) }, true);
        }
    }
}
