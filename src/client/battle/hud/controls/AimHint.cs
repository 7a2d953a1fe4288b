using Zorth.Engine;
using Zorth.Tables;

namespace Zorth.Battle;

/// <summary>Tells how one aims, until the player has once hit with a shot that the hand had aimed.</summary>
public sealed class AimHint : Behaviour
{
    /// <summary>Remembers it from one start of the game to the next.</summary>
    public const string Learnt = "battle.has_aimed";

    /// <summary>The slowest shell has come down by then.</summary>
    private const float LongestFlight = 4;

    /// <summary>Lessons hide it and tell more; what is hit in them counts too.</summary>
    [Bound] private SceneObject m_line = null!;
    private double m_aimedAt = double.NegativeInfinity;

    protected override void OnEnable()
    {
        if (ZorthPrefs.GetBool(Learnt) || JoystickInput.IsPresent)
            m_line.Active = false;
        this.Listen(FireButton.OnFire, OnFire);
        this.Listen(InstanceController.OnHealthChange, OnHealthChange);
    }

    private void OnFire()
    {
        if (Aiming.Instance is { ManualAimingActive: true } aiming && aiming.Offset.Length() > 0)
            m_aimedAt = GameTime.Time;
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
