using Zorth.Client.Battle.Combat;
using Zorth.Client.Battle.Sim;
using Zorth.Engine;

namespace Zorth.Client.Battle.Hud;

/// <summary>
/// A hint that explains how to aim, until the player has hit something with a shot that they aimed themselves. In each battle it disappears after some such
/// shots, or after a while.
/// </summary>
public sealed class AimHint : Behaviour
{
    /// <summary>The preference that stores that the player has learnt to aim.</summary>
    public const string Learnt = "battle.has_aimed";

    /// <summary>Seconds after which even the slowest shell has landed.</summary>
    private const float LongestFlight = 4;

    private const int EnoughShots = 3;
    private const float EnoughSeconds = 20;

    /// <summary>The hint's text. Tutorials hide it, since they explain more, but hits in them count too.</summary>
    [Bound] private SceneObject m_line = null!;
    private double m_aimedAt = double.NegativeInfinity;
    private int m_shots;
    private float m_seconds;

    protected override void OnEnable()
    {
        if (ZorthPrefs.GetBool(Learnt) || JoystickInput.IsPresent)
            m_line.Active = false;
        this.Listen(FireButton.OnFire, OnFire);
        this.Listen(InstanceController.OnHealthChange, OnHealthChange);
        // While the player carries a flag, the screen shows in the same place where to bring it.
        this.Listen(ArenaController.PlayerHasFlag, (player, _) => m_line.Active &= player != PlayedMap.PlayerID);
    }

    private void OnFire()
    {
        if (Aiming.Instance is not { ManualAimingActive: true, IsMoved: true })
            return;
        m_aimedAt = GameTime.Time;
        if (++m_shots == EnoughShots)
            m_line.Active = false;
    }

    protected override void OnUpdate()
    {
        if (m_seconds >= EnoughSeconds || ArenaController.Instance is not { IsBattleState: true })
            return;
        m_seconds += GameTime.Delta;
        if (m_seconds >= EnoughSeconds)
            m_line.Active = false;
    }

    private void OnHealthChange(InstanceController.HealthChangeParams change)
    {
        if (!change.sourceIsSelf || change.targetIsSelf || change.amount >= 0 || GameTime.Time - m_aimedAt > LongestFlight)
            return;
        ZorthPrefs.SetBool(Learnt, true);
        ZorthPrefs.Save();
        m_line.Active = false;
    }
}
