using Zorth.Client.Battle.Combat;
using Zorth.Client.Battle.Sim;
using Zorth.Engine;

namespace Zorth.Client.Battle.Hud;

/// <summary>
/// Tells how one aims, until the player has once hit with a shot that the hand had aimed. In each battle it goes after some such shots, or a while.
/// </summary>
public sealed class AimHint : Behaviour
{
    /// <summary>Remembers it from one start of the game to the next.</summary>
    public const string Learnt = "battle.has_aimed";

    /// <summary>The slowest shell has come down by then.</summary>
    private const float LongestFlight = 4;

    private const int EnoughShots = 3;
    private const float EnoughSeconds = 20;

    /// <summary>Tutorials hide it and tell more; what is hit in them counts too.</summary>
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
        // Where to bring it is what counts now, and may be said in the same place.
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
