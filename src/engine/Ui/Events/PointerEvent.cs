using System.Numerics;

namespace Zorth.Engine;

/// <summary>The state of a pointer: the mouse, a finger, or a finger simulated by code. Handlers get the same object for all events of a pointer.</summary>
public sealed class PointerEvent(int id)
{
    /// <summary>The id of the mouse. Fingers count from 1, simulated ones from <see cref="Pointers.FirstLentId"/>.</summary>
    public const int Mouse = 0;

    internal bool PassedOn;

    public int Id { get; } = id;

    /// <summary>The position of the pointer, in pixels.</summary>
    public Vector2 Position { get; internal set; }

    public Vector2 PressPosition { get; internal set; }

    /// <summary>The movement of the pointer since the last frame.</summary>
    public Vector2 Delta { get; internal set; }

    /// <summary>How far the wheel was turned; up is positive.</summary>
    public Vector2 Wheel { get; internal set; }

    /// <summary>The value of <see cref="GameTime.RealTime"/> at the press.</summary>
    public double PressTime { get; internal set; }

    /// <summary>The number of presses in quick succession at one place: 2 is a double click.</summary>
    public int ClickCount { get; internal set; }

    /// <summary>The frontmost object under the pointer.</summary>
    public SceneObject? Under { get; internal set; }

    /// <summary>The camera through which <see cref="Under"/> is seen; null on the screen's own canvases.</summary>
    public Camera? Camera { get; internal set; }

    /// <summary>The camera through which the pressed object was seen.</summary>
    public Camera? PressCamera { get; internal set; }

    /// <summary>The world position at which the pointer hits a collider.</summary>
    public Vector3 WorldPoint { get; internal set; }

    /// <summary>The frontmost object under the pointer at the press.</summary>
    public SceneObject? PressedAt { get; internal set; }

    /// <summary>The object that handled the press.</summary>
    public SceneObject? Pressed { get; internal set; }

    /// <summary>The object that is being dragged, or that a drag would move.</summary>
    public SceneObject? Dragged { get; internal set; }

    public bool IsDown { get; internal set; }

    /// <summary>Whether it is simulated for a key, so that its position has no meaning.</summary>
    public bool IsKey { get; internal set; }

    public bool IsDragging { get; internal set; }

    /// <summary>Whether the release can still become a click.</summary>
    public bool MayClick { get; set; }

    /// <summary>Whether a drag begins only when the pointer has moved a little. Handlers of <see cref="IPotentialDrag"/> can switch this off.</summary>
    public bool NeedsDistance { get; set; }

    public void CancelClick() => MayClick = false;

    /// <summary>Ends the drag without raising <see cref="IEndDrag"/>, or prevents it.</summary>
    public void CancelDrag()
    {
        Dragged = null;
        IsDragging = false;
    }

    /// <summary>Also passes the event to the next handler further up.</summary>
    public void PassOn() => PassedOn = true;
}
