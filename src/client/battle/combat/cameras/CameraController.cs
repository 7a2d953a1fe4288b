using System.Numerics;
using Zorth.Engine;

namespace Zorth.Client.Battle.Combat;

/// <summary>Base class of what moves the battle's camera: it sets a position and a point to look at. <see cref="SimpleCamera"/> blends all enabled controllers.</summary>
public abstract class CameraController : Behaviour
{
    [Bound] private int m_priority;

    /// <summary>Its share in the blend, from 0 to 1, over the controllers of lower priority.</summary>
    [Bound] private float m_weight = 1;

    public Vector3 PositionTarget { get; set; }

    public Vector3 LookAtTarget { get; set; }

    public Vector3 CameraUp { get; set; } = Vector3.UnitY;

    public float Weight { get => m_weight; set => m_weight = value; }

    /// <summary>The order in the blend: controllers of higher priority come later and so count more.</summary>
    public int Priority
    {
        get => m_priority;
        set
        {
            m_priority = value;
            NotifyChange();
        }
    }

    /// <summary>Set to let the camera turn with the ship, whatever the player's options say.</summary>
    public virtual bool ForceFollowBoatOrientation { get => false; set { } }

    /// <summary>Whether it has been enabled and takes part in the blend. Unlike <see cref="Behaviour.Enabled"/> it is false before the behaviour has been created.</summary>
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

    /// <summary>Moves the camera to this controller's position at once, instead of smoothly.</summary>
    public void Reset()
    {
        if (SimpleCamera.Instance is not { } rig)
            return;
        (rig.LookAtTarget, rig.PositionTarget) = (LookAtTarget, PositionTarget);
        rig.ResetCurrent();
    }

    /// <summary>Keeps a ship visible: whatever is between it and the camera isn't drawn there.</summary>
    protected static void KeepVisible(Transform hull) => ClearView.Keep(hull.Position + 0.3f * Vector3.UnitY, 1.1f);

    protected override void OnEnable() => Enable();

    protected override void OnDisable() => Disable();
}
