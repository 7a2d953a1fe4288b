using System.Numerics;
using Zorth.Engine;

namespace Zorth;

/// <summary>
/// The arrow keys take the pointer from control to control, and there Enter and the space bar click. So whatever the mouse can do in a menu, the
/// keys can as well, and only what it can.
/// </summary>
[UpdateOrder(UpdateOrders.KeyCursor)]
public sealed class KeyCursor : Behaviour
{
    /// <summary>Of two controls the one straight ahead is nearer than one beside the way.</summary>
    private const float Sideways = 2.5f;

    /// <summary>In pixels; whoever moves the mouse further than this has it in hand again.</summary>
    private const float Tremble = 3;

    private const int FingerId = Pointers.FirstLentId - 1;

    private Vector2? m_at;

    /// <summary>What the arrows led to. What comes up in its place later costs no pearls by a key.</summary>
    private SceneObject? m_reached;

    private static float Pressed(Key key) => Input.Repeats.Contains(key) ? 1 : 0;

    protected override void OnUpdate()
    {
        if (Input.TypingInto != null)
            return;
        if (m_at is { } at && Vector2.Distance(at, Input.MousePosition) > Tremble)
            m_at = null;
        var way = new Vector2(Pressed(Key.Right) - Pressed(Key.Left), Pressed(Key.Up) - Pressed(Key.Down));
        if (way != Vector2.Zero)
            Go(Vector2.Normalize(way));
        else if (m_at is { } here && (Input.UseKey(Key.Enter) || Input.UseKey(Key.Space)) && Pointers.ObjectAt(here) is { } under && Pointers.Counts(under)
            && (under.GetInParents<Control>() is not { } control || control.Object == m_reached || !Presses.PricesOf(control.Object).Exists(price => price.IsDear)))
        {
            Pointers.Press(FingerId, under, here);
            Pointers.Release(FingerId);
        }
    }

    private void Go(Vector2 way)
    {
        var from = Input.MousePosition is { X: >= 0, Y: >= 0 } mouse ? mouse : new Vector2(Device.ScreenWidth, Device.ScreenHeight) / 2;
        var next = Scenes.FindAll<Control>().Where(control => control.Works && control is not Scrollbar)
            .Select(control => (Control: control, Far: Distance(Pointers.MiddleOf(control.Object) - from, way)))
            .Where(found => found.Far < float.MaxValue).OrderBy(found => found.Far)
            .FirstOrDefault(found => IsAtHand(found.Control)).Control;
        if (next == null)
            return;
        Reveal(next);
        (m_at, m_reached) = (Pointers.MiddleOf(next.Object), next.Object);
        Input.PutMouse(m_at.Value);
    }

    private static float Distance(Vector2 to, Vector2 way)
    {
        var ahead = Vector2.Dot(to, way);
        return ahead <= Tremble ? float.MaxValue : ahead + Sideways * (to - ahead * way).Length();
    }

    /// <summary>Nothing covers it, but for the edge of its list, which can be scrolled.</summary>
    private static bool IsAtHand(Control control)
    {
        if (Pointers.ObjectAt(Pointers.MiddleOf(control.Object))?.GetInParents<Control>() == control)
            return true;
        return control.GetInParents<ScrollView>() is { } list && !CanvasCameras.Contains(list.Viewport, Pointers.MiddleOf(control.Object), list.GetInParents<Canvas>()?.Camera)
            && Pointers.ObjectAt(Pointers.MiddleOf(list.Viewport.Object))?.GetInParents<ScrollView>() == list;
    }

    /// <summary>Scrolls its list until it can be seen.</summary>
    public static void Reveal(Control control)
    {
        if (control.GetInParents<ScrollView>() is not { } list || list.Content is not { } content
            || CanvasCameras.Contains(list.Viewport, Pointers.MiddleOf(control.Object), list.GetInParents<Canvas>()?.Camera))
            return;
        var canvas = list.GetInParents<Canvas>()?.Camera;
        if (!CanvasCameras.ToLocal(list.Viewport, Pointers.MiddleOf(control.Object), canvas, out var place))
            return;
        var off = list.Viewport.Rect.Min + list.Viewport.Size / 2 - place;
        content.AnchoredPosition += new Vector2(list.Horizontal ? off.X : 0, list.Vertical ? off.Y : 0);
        // Not beyond its ends.
        if (list.Horizontal)
            list.HorizontalPosition = Math.Clamp(list.HorizontalPosition, 0, 1);
        if (list.Vertical)
            list.VerticalPosition = Math.Clamp(list.VerticalPosition, 0, 1);
        list.StopMovement();
    }
}
