using System.Numerics;
using Zorth.Engine;

namespace Zorth;

/// <summary>
/// Moves the mouse pointer from control to control with the arrow keys, and clicks there with Enter and the space bar. So whatever the mouse can do in a menu, the
/// keys can as well, and nothing else.
/// </summary>
[UpdateOrder(UpdateOrders.KeyCursor)]
public sealed class KeyCursor : Behaviour
{
    /// <summary>How much more a distance sideways counts than one straight ahead, when the next control is chosen.</summary>
    private const float SidewaysWeight = 2.5f;

    /// <summary>In pixels: a player who moves the mouse further than this uses the mouse again, and Enter no longer clicks.</summary>
    private const float MouseTolerance = 3;

    private const int FingerId = Pointers.FirstLentId - 1;

    private Vector2? m_position;

    /// <summary>The control that the arrow keys led to. If another one appears in its place, a key buys nothing there for pearls.</summary>
    private SceneObject? m_target;

    private static float Pressed(Key key) => Input.Repeats.Contains(key) ? 1 : 0;

    protected override void OnUpdate()
    {
        if (Input.TypingInto != null)
            return;
        if (m_position is { } at && Vector2.Distance(at, Input.MousePosition) > MouseTolerance)
            m_position = null;
        var direction = new Vector2(Pressed(Key.Right) - Pressed(Key.Left), Pressed(Key.Up) - Pressed(Key.Down));
        if (direction != Vector2.Zero)
            MoveTowards(Vector2.Normalize(direction));
        else if (m_position is { } here && (Input.UseKey(Key.Enter) || Input.UseKey(Key.Space)) && Pointers.ObjectAt(here) is { } under && Pointers.Counts(under)
            && (under.GetInParents<Control>() is not { } control || control.Object == m_target || !Presses.PricesOf(control.Object).Exists(price => price.IsValuable)))
        {
            Pointers.Press(FingerId, under, here);
            Pointers.Release(FingerId);
        }
    }

    private void MoveTowards(Vector2 direction)
    {
        var from = Input.MousePosition is { X: >= 0, Y: >= 0 } mouse ? mouse : new Vector2(Device.ScreenWidth, Device.ScreenHeight) / 2;
        var next = Scenes.FindAll<Control>().Where(control => control.Works && control is not Scrollbar)
            .Select(control => (Control: control, Far: Distance(Pointers.MiddleOf(control.Object) - from, direction)))
            .Where(found => found.Far < float.MaxValue).OrderBy(found => found.Far)
            .FirstOrDefault(found => CanBeReached(found.Control)).Control;
        if (next == null)
            return;
        Reveal(next);
        (m_position, m_target) = (Pointers.MiddleOf(next.Object), next.Object);
        Input.PutMouse(m_position.Value);
    }

    private static float Distance(Vector2 to, Vector2 direction)
    {
        var ahead = Vector2.Dot(to, direction);
        return ahead <= MouseTolerance ? float.MaxValue : ahead + SidewaysWeight * (to - ahead * direction).Length();
    }

    /// <summary>Whether nothing covers the control. It may lie outside the visible part of its list, which can be scrolled.</summary>
    private static bool CanBeReached(Control control)
    {
        if (Pointers.ObjectAt(Pointers.MiddleOf(control.Object))?.GetInParents<Control>() == control)
            return true;
        return control.GetInParents<ScrollView>() is { } list && !CanvasCameras.Contains(list.Viewport, Pointers.MiddleOf(control.Object), list.GetInParents<Canvas>()?.Camera)
            && Pointers.ObjectAt(Pointers.MiddleOf(list.Viewport.Object))?.GetInParents<ScrollView>() == list;
    }

    /// <summary>Scrolls the list that a control is in until the control can be seen.</summary>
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
        // Not beyond the ends of the list.
        if (list.Horizontal)
            list.HorizontalPosition = Math.Clamp(list.HorizontalPosition, 0, 1);
        if (list.Vertical)
            list.VerticalPosition = Math.Clamp(list.VerticalPosition, 0, 1);
        list.StopMovement();
    }
}
