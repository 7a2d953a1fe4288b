using System.Numerics;

namespace Zorth.Engine;

/// <summary>
/// Turns mouse, touches and simulated fingers into pointer events for the objects under them. Of the mouse's buttons only the left one counts.
/// </summary>
public static class Pointers
{
    /// <summary>The lowest id of simulated fingers.</summary>
    public const int FirstLentId = 100;

    private const float SecondClickSeconds = 0.35f;

    /// <summary>For how many seconds after a press the objects at that place are watched.</summary>
    private const float WatchSeconds = 1;

    private sealed class Pointer(int id, Trace trace)
    {
        public readonly PointerEvent Event = new(id);
        public readonly List<SceneObject> Entered = [];
        public readonly Trace Trace = trace;
        public SceneObject? ClickTarget;
        public bool Seen;
    }

    /// <summary>What a pointer has pressed and covered last, to judge a quick second press. All touches share one, since each tap is a new pointer.</summary>
    private sealed class Trace
    {
        /// <summary>The last press that counted, and the object that took it.</summary>
        public Vector2 Position;
        public SceneObject? Taker;
        public int Count;
        public double Released = double.NegativeInfinity;

        /// <summary>The last position of the pointer, and the object that took presses there.</summary>
        public Vector2 Place;
        public SceneObject? Front;
        private Rect m_area;

        /// <summary>When the object in front disappeared, so that what it covered could be seen.</summary>
        private double m_uncoveredAt = double.NegativeInfinity;
        private Rect m_uncovered;

        /// <summary>Watches the object at a place, to know when it disappears.</summary>
        public void Watch(Vector2 place, SceneObject? hit)
        {
            if (Front is { ActiveInScene: false } or { Doomed: true })
                (m_uncoveredAt, m_uncovered) = (GameTime.SeenTime, m_area);
            (Place, Front) = (place, TakerAt(hit) ?? hit);
            if (Front?.Transform is RectTransform rect)
                m_area = CanvasCameras.ScreenArea(rect, Front.GetInParents<Canvas>()?.Camera);
            else
                Front = null;
        }

        public double UncoveredAt(Vector2 place) => m_uncovered.Contains(place) ? m_uncoveredAt : double.NegativeInfinity;
    }

    private sealed class Finger
    {
        public Vector2 Position;
        public SceneObject? Only;
        public bool Down, Ended, IsKey, WasSeen;
    }

    private static readonly List<Pointer> s_pointers = [];
    private static readonly Dictionary<int, Finger> s_lent = [];
    private static readonly List<int> s_ended = [];
    private static readonly List<SceneObject> s_chain = [];
    private static Trace s_touch = new();

    /// <summary>Whether the mouse button was pressed while <see cref="Input.HoldMouse"/> was active. It then presses nothing until it is released.</summary>
    private static bool s_isBlind;

    /// <summary>How far a pointer must move, in pixels, before a press becomes a drag. It depends on the screen until it is set.</summary>
    public static float DragDistance
    {
        get => field > 0 ? field : Math.Max(4, Device.ScreenHeight * 0.009f);
        set;
    }

    /// <summary>Whether pointers work. Switching them off releases what is pressed.</summary>
    public static bool Enabled { get; set; } = true;

    /// <summary>All pointers that are pressed, and the mouse.</summary>
    public static IEnumerable<PointerEvent> All => s_pointers.Select(p => p.Event);

    /// <summary>The frontmost object at a point of the screen.</summary>
    public static SceneObject? ObjectAt(Vector2 screen) => PointerHits.Find(screen).Object;

    /// <summary>The middle of a control on the screen, in pixels.</summary>
    public static Vector2 MiddleOf(SceneObject control) =>
        CanvasCameras.ToScreen(control.Rect.ToWorld(new Vector3(control.Rect.Rect.Centre, 0)), control.GetInParents<Canvas>()?.Camera);

    /// <summary>Whether the player could press a control: nothing covers its middle.</summary>
    public static bool IsAtHand(SceneObject control) => ObjectAt(MiddleOf(control))?.IsWithin(control) == true;

    /// <summary>Whether a control can be pressed by a key: no other screen that fills the window is in front of it.</summary>
    public static bool TakesKeys(SceneObject control) => PointerHits.FindOpen(control).Object != null;

    /// <summary>Presses a control by a simulated finger for a key. Other objects may cover it, but its screen must be in front.</summary>
    public static void PressByKey(int id, SceneObject control, Vector2 screen) => s_lent[id] = new Finger { Position = screen, Only = control, Down = true, IsKey = true };

    /// <summary>Presses a control by a simulated finger, which works only if nothing covers the control there.</summary>
    public static void Press(int id, SceneObject control, Vector2 screen) => s_lent[id] = new Finger { Position = screen, Only = control, Down = true };

    public static void Move(int id, Vector2 screen)
    {
        if (s_lent.TryGetValue(id, out var finger))
            finger.Position = screen;
    }

    public static void Release(int id)
    {
        if (s_lent.TryGetValue(id, out var finger))
            finger.Ended = true;
    }

    internal static void Dispatch()
    {
        foreach (var pointer in s_pointers)
            pointer.Seen = false;
        var down = Input.IsDown(MouseButton.Left);
        s_isBlind = down && (s_isBlind || Input.IsMouseHeld && Find(PointerEvent.Mouse) is not { Event.IsDown: true });
        Step(PointerEvent.Mouse, Input.MousePosition, Enabled && down && !s_isBlind, null, false, true);
        for (var i = 0; i < Input.Touches.Count && Enabled; i++)
            Step(Input.Touches[i].Id + 1, Input.Touches[i].Position, true, null, false, false);
        foreach (var (id, finger) in s_lent)
        {
            // The finger was pressed again before its release was handled.
            if (!finger.WasSeen && Find(id) is { } old)
                Lift(old);
            finger.WasSeen = true;
            Step(id, finger.Position, finger.Down && Enabled, finger.Only, finger.IsKey, false);
            if (finger.Ended)
                s_ended.Add(id);
        }
        // A finger that was pressed and released between two frames is pressed in one frame and released in the next.
        foreach (var id in s_ended)
            s_lent.Remove(id);
        s_ended.Clear();
        if (Input.Touches.Count == 0 && s_touch.Front != null)
            s_touch.Watch(s_touch.Place, GameTime.SeenTime - s_touch.Released < WatchSeconds ? PointerHits.Find(s_touch.Place).Object : null);
        for (var i = s_pointers.Count - 1; i >= 0; i--)
        {
            var pointer = s_pointers[i];
            if (pointer.Seen)
                continue;
            Lift(pointer);
            Hover(pointer, null);
            s_pointers.Remove(pointer);
        }
    }

    private static void Step(int id, Vector2 position, bool down, SceneObject? only, bool isKey, bool hovers)
    {
        var pointer = Find(id);
        if (pointer == null)
        {
            if (!down && !hovers)
                return;
            pointer = new Pointer(id, only == null && !hovers ? s_touch : new Trace()) { Event = { Position = position } };
            s_pointers.Add(pointer);
        }
        pointer.Seen = true;
        var e = pointer.Event;
        e.Delta = position - e.Position;
        e.Position = position;
        var hit = !isKey ? PointerHits.Find(position) : e.IsDown ? new(e.PressedAt, e.PressCamera, new Vector3(position, 0)) : PointerHits.FindOpen(only!);
        if (only != null && !e.IsDown && hit.Object?.IsWithin(only) != true)
            hit = default;
        (e.Under, e.Camera, e.WorldPoint, e.IsKey) = (hit.Object, hit.Camera, hit.Point, isKey);
        if (hovers || down)
            Hover(pointer, hit.Object);
        if (only == null)
            pointer.Trace.Watch(position, hit.Object);
        if (down && !e.IsDown)
            Press(pointer, hit, only != null);
        else if (down)
            Drag(pointer);
        else if (e.IsDown)
            Lift(pointer);
        if (hovers && Input.Wheel != Vector2.Zero && Enabled && !Input.IsMouseHeld)
        {
            e.Wheel = Input.Wheel;
            PointerEvents.Send<IScroll>(hit.Object, e, static (h, e) => h.OnScroll(e));
            e.Wheel = Vector2.Zero;
        }
    }

    private static Pointer? Find(int id)
    {
        foreach (var pointer in s_pointers)
        {
            if (pointer.Event.Id == id)
                return pointer;
        }
        return null;
    }

    /// <summary>Sends enter and leave events when another object has come under the pointer.</summary>
    private static void Hover(Pointer pointer, SceneObject? under)
    {
        s_chain.Clear();
        for (var o = under; o != null; o = o.Parent)
            s_chain.Add(o);
        var entered = pointer.Entered;
        for (var i = 0; i < entered.Count; i++)
        {
            if (s_chain.Contains(entered[i]))
                continue;
            var left = entered[i];
            entered.RemoveAt(i--);
            PointerEvents.SendTo<IPointerLeave>(left, pointer.Event, static (h, e) => h.OnPointerLeave(e));
        }
        for (var i = s_chain.Count - 1; i >= 0 && i < s_chain.Count; i--)
        {
            var o = s_chain[i];
            if (entered.Contains(o))
                continue;
            entered.Insert(0, o);
            PointerEvents.SendTo<IPointerEnter>(o, pointer.Event, static (h, e) => h.OnPointerEnter(e));
        }
    }

    private static void Press(Pointer pointer, PointerHits.Hit hit, bool isLent)
    {
        var e = pointer.Event;
        // A press on another control ends typing, but not one on empty space beside the field.
        if (Input.TypingInto is InputField field && hit.Object?.IsWithin(field.Object) != true && PointerEvents.FindHandler<IPointerClick>(hit.Object) != null)
            field.Deactivate();
        (e.IsDown, e.IsDragging, e.MayClick, e.NeedsDistance) = (true, false, true, true);
        (e.PressPosition, e.PressTime, e.PressCamera, e.PressedAt) = (e.Position, GameTime.RealTime, hit.Camera, hit.Object);
        e.Dragged = PointerEvents.FindHandler<IDrag>(hit.Object);
        var click = PointerEvents.FindHandler<IPointerClick>(hit.Object);
        var taker = TakerAt(hit.Object);
        // Simulated fingers press on purpose, however quickly.
        if (isLent || hit.InWorld || taker == null || Counts(pointer.Trace, taker, e.Position))
        {
            var last = pointer.Trace;
            var again = taker == last.Taker && GameTime.SeenTime - last.Released < SecondClickSeconds && (e.Position - last.Position).Length() < DragDistance * 2;
            e.ClickCount = last.Count = again ? last.Count + 1 : 1;
            (last.Position, last.Taker) = (e.Position, taker);
            pointer.ClickTarget = click;
            e.Pressed = PointerEvents.FindHandler<IPointerPress>(hit.Object) ?? click;
            PointerEvents.Send<IPointerPress>(hit.Object, e, static (h, e) => h.OnPointerPress(e));
        }
        else
        {
            e.MayClick = false;
        }
        if (e.Dragged != null)
            PointerEvents.SendTo<IPotentialDrag>(e.Dragged, e, static (h, e) => h.OnPotentialDrag(e));
    }

    private static SceneObject? TakerAt(SceneObject? hit) => PointerEvents.FindHandler<IPointerClick>(hit) ?? PointerEvents.FindHandler<IPointerPress>(hit);

    /// <summary>Whether a click would count on the object under the mouse, see <see cref="Presses"/>.</summary>
    public static bool Counts(SceneObject underMouse) => TakerAt(underMouse) is { } taker && (Find(PointerEvent.Mouse) is not { } mouse || Counts(mouse.Trace, taker, mouse.Event.Position));

    private static bool Counts(Trace trace, SceneObject taker, Vector2 at)
    {
        var isOther = trace.Taker != taker && (at - trace.Position).Length() < DragDistance * 2;
        return Presses.Counts(taker, trace.UncoveredAt(at), isOther);
    }

    private static void Drag(Pointer pointer)
    {
        var e = pointer.Event;
        if (e.Dragged == null || e.Delta == Vector2.Zero && (e.IsDragging || e.NeedsDistance))
            return;
        if (!e.IsDragging)
        {
            if (e.NeedsDistance && (e.Position - e.PressPosition).Length() < DragDistance)
                return;
            Begin(pointer);
            if (!e.IsDragging)
                return;
        }
        if (e.Delta != Vector2.Zero)
            PointerEvents.SendTo<IDrag>(e.Dragged, e, static (h, e) => h.OnDrag(e));
    }

    private static void Begin(Pointer pointer)
    {
        var e = pointer.Event;
        // The drag belongs to another object, such as the list around a button: so the button isn't clicked.
        if (e.Pressed != e.Dragged)
        {
            var pressed = e.Pressed;
            e.Pressed = null;
            e.MayClick = false;
            PointerEvents.SendTo<IPointerRelease>(pressed, e, static (h, e) => h.OnPointerRelease(e));
        }
        e.IsDragging = true;
        PointerEvents.SendTo<IBeginDrag>(e.Dragged, e, static (h, e) => h.OnBeginDrag(e));
    }

    private static void Lift(Pointer pointer)
    {
        var e = pointer.Event;
        if (!e.IsDown)
            return;
        e.IsDown = false;
        pointer.Trace.Released = e.IsDragging ? double.NegativeInfinity : GameTime.SeenTime;
        PointerEvents.SendTo<IPointerRelease>(e.Pressed, e, static (h, e) => h.OnPointerRelease(e));
        // The label of a pressed button moves down with it, so another object may come under the pointer.
        if (e.MayClick && pointer.ClickTarget is { ActiveInScene: true } target
            && (PointerEvents.FindHandler<IPointerClick>(e.Under) == target || (e.Position - e.PressPosition).Length() < DragDistance && e.Under?.IsWithin(target) == true))
            PointerEvents.Send<IPointerClick>(target, e, static (h, e) => h.OnPointerClick(e));
        if (e.IsDragging)
        {
            PointerEvents.Send<IDrop>(e.Under, e, static (h, e) => h.OnDrop(e));
            PointerEvents.SendTo<IEndDrag>(e.Dragged, e, static (h, e) => h.OnEndDrag(e));
        }
        (e.Pressed, e.Dragged, e.PressedAt, e.IsDragging, pointer.ClickTarget) = (null, null, null, false, null);
    }

    internal static void Reset()
    {
        s_pointers.Clear();
        s_lent.Clear();
        s_touch = new Trace();
        s_isBlind = false;
        Enabled = true;
    }
}
