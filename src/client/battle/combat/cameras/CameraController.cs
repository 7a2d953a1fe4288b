using System.Numerics;
using Zorth.Engine;

namespace Zorth.Client.Battle.Combat;

/// <summary>Says where the battle's camera should be and look. While it is enabled it takes part in the rig's blend.</summary>
public abstract class CameraController : Behaviour
{
    [Bound] private int m_priority;

    /// <summary>How much it takes over from those of lower priority.</summary>
    [Bound] private float m_weight = 1;

    public Vector3 PositionTarget { get; set; }

    public Vector3 LookAtTarget { get; set; }

    public Vector3 CameraUp { get; set; } = Vector3.UnitY;

    public float Weight { get => m_weight; set => m_weight = value; }

    /// <summary>Higher ones are blended in later.</summary>
    public int Priority
    {
        get => m_priority;
        set
        {
            m_priority = value;
            NotifyChange();
        }
    }

    /// <summary>The camera turns with the ship, whatever the options say.</summary>
    public virtual bool ForceFollowBoatOrientation { get => false; set { } }

    /// <summary>Switched on, and not merely about to wake: some switch themselves off then.</summary>
    public bool TakesPart { get; private set; }

    public virtual void Enable()
    {
        TakesPart = true;
        SimpleCamera.Instance?.OnAddCameraController(this);
    }

    public virtual void Disable()
    {
        TakesPart = false;
        SimpleCamera.Instance?.OnRemoveCameraController(this);
    }

    public void NotifyChange() => SimpleCamera.Instance?.OnCameraControllerChange();

    /// <summary>Cuts to what this one wants.</summary>
    public void Reset()
    {
        if (SimpleCamera.Instance is not { } rig)
            return;
        (rig.LookAtTarget, rig.PositionTarget) = (LookAtTarget, PositionTarget);
        rig.ResetCurrent();
    }

    /// <summary>What stands before the ship is pierced.</summary>
    protected static void KeepInSight(Transform hull) => ClearView.Keep(hull.Position + 0.3f * Vector3.UnitY, 1.1f);

    protected override void OnEnable() => Enable();

    protected override void OnDisable() => Disable();
}
