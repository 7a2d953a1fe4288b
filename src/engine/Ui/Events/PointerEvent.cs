using System.Numerics;

namespace Zorth.Engine;

/// <summary>One pointer and what it does: the mouse (0), a finger, or a lent key. The same object lives as long as the pointer.</summary>
public sealed class PointerEvent(int id)
{
    /// <summary>The mouse's number; fingers count from 1, lent fingers from <see cref="Pointers.FirstLentId"/>.</summary>
    public const int Mouse = 0;

    internal bool PassedOn;

    public int Id { get; } = id;

    /// <summary>Where the pointer is, in screen points.</summary>
    public Vector2 Position { get; internal set; }

    public Vector2 PressPosition { get; internal set; }

    /// <summary>How far the pointer moved since the last frame.</summary>
    public Vector2 Delta { get; internal set; }

    /// <summary>Turns of the wheel; up is positive.</summary>
    public Vector2 Wheel { get; internal set; }

    /// <summary>Real seconds, as <see cref="GameTime.RealTime"/> counts them, at the press.</summary>
    public double PressTime { get; internal set; }

    /// <summary>Presses in quick succession at one place: 2 is a double click.</summary>
    public int ClickCount { get; internal set; }

    /// <summary>What lies under the pointer now, in front of all else.</summary>
    public SceneObject? Under { get; internal set; }

    /// <summary>The camera through which <see cref="Under"/> is seen; null on the screen's own canvases.</summary>
    public Camera? Camera { get; internal set; }

    /// <summary>The camera of what was pressed.</summary>
    public Camera? PressCamera { get; internal set; }

    /// <summary>Where a collider of the world was met.</summary>
    public Vector3 WorldPoint { get; internal set; }

    /// <summary>What was under the pointer at the press.</summary>
    public SceneObject? PressedAt { get; internal set; }

    /// <summary>Who took the press.</summary>
    public SceneObject? Pressed { get; internal set; }

    /// <summary>Who is or may be dragged.</summary>
    public SceneObject? Dragged { get; internal set; }

    public bool IsDown { get; internal set; }

    /// <summary>A key presses, and no hand points anywhere.</summary>
    public bool IsKey { get; internal set; }

    public bool IsDragging { get; internal set; }

    /// <summary>Whether the release may still be a click.</summary>
    public bool MayClick { get; set; }

    /// <summary>Whether the pointer must first move a little before a drag begins; a handler of the potential drag may switch it off.</summary>
    public bool NeedsDistance { get; set; }

    public void CancelClick() => MayClick = false;

    /// <summary>Ends the drag without an end event, or keeps it from beginning.</summary>
    public void CancelDrag()
    {
        Dragged = null;
        IsDragging = false;
    }

    /// <summary>Lets the next handler upwards have this event too.</summary>
    public void PassOn() => PassedOn = true;
}
