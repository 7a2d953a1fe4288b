using System.Numerics;

namespace Zorth.Engine;

/// <summary>Finds the object at a point of the screen, among canvases and the world's colliders.</summary>
internal static class PointerHits
{
    /// <param name="InWorld">Whether it is an object of the world, such as a ship, and not of a screen.</param>
    public readonly record struct Hit(SceneObject? Object, Camera? Camera, Vector3 Point, bool InWorld = false);

    private static readonly List<Canvas> s_canvases = [];

    /// <summary>If set, only this object, and objects that fill the window, are hit.</summary>
    private static SceneObject? s_sought;

    /// <summary>The function that finds the collider that a camera sees at a point; set by the world.</summary>
    public static Func<Camera, Vector2, Hit?>? FindInWorld { get; set; }

    /// <summary>The function that returns the cameras of the screen, the front one first; set by the world.</summary>
    public static Func<IReadOnlyList<Camera>>? Cameras { get; set; }

    public static Hit Find(Vector2 screen)
    {
        if (screen.X < 0 || screen.Y < 0 || screen.X >= Device.ScreenWidth || screen.Y >= Device.ScreenHeight)
            return default;
        if (Meet(null, false, screen) is { } front)
            return front;
        if (Cameras?.Invoke() is not { } cameras)
            return default;
        for (var i = 0; i < cameras.Count; i++)
        {
            if (Meet(cameras[i], false, screen) is { } hit)
                return hit;
            if ((FindInWorld?.Invoke(cameras[i], screen) ?? Meet(cameras[i], true, screen)) is { } behind)
                return behind with { InWorld = true };
        }
        return default;
    }

    /// <summary>Finds a control even if other objects cover it. Finds nothing if it takes no pointers, or if a screen that fills the window is in front.</summary>
    public static Hit FindOpen(SceneObject control)
    {
        s_sought = control;
        var middle = new Vector2(Device.ScreenWidth, Device.ScreenHeight) / 2;
        var front = Meet(null, false, middle);
        for (var i = 0; front == null && Cameras?.Invoke() is { } cameras && i < cameras.Count; i++)
            front = Meet(cameras[i], false, middle) ?? Meet(cameras[i], true, middle);
        s_sought = null;
        return front is { } found && found.Object == control ? found : default;
    }

    private static Hit? Meet(Camera? camera, bool before, Vector2 screen)
    {
        s_canvases.AddRange(CanvasDrawing.Sorted(camera, before));
        SceneObject? found = null;
        for (var i = s_canvases.Count - 1; i >= 0 && found == null; i--)
        {
            var canvas = s_canvases[i];
            if (ControlGroup.TakesPointersAt(canvas.Object.Parent))
                found = Search(canvas.Object, screen, camera, true, canvas.TakesPointers);
        }
        // Otherwise the list would keep an old scene in memory until the mouse moves again.
        s_canvases.Clear();
        return found == null ? null : new Hit(found, camera, new Vector3(screen, 0));
    }

    private static SceneObject? Search(SceneObject o, Vector2 screen, Camera? camera, bool first, bool canvasTakes)
    {
        if (o.Transform is not RectTransform rect)
            return null;
        Mask? mask = null;
        for (var i = 0; i < o.ComponentList.Count; i++)
        {
            var component = o.ComponentList[i];
            if (component.UiPart == UiPart.None || !component.Enabled || component.Doomed)
                continue;
            switch (component.UiPart)
            {
                case UiPart.Group when !((ControlGroup)component).TakesPointers:
                    return null;
                case UiPart.Canvas when !first:
                    if (((Canvas)component).HasOwnOrder)
                        return null;
                    canvasTakes = ((Canvas)component).TakesPointers;
                    break;
                case UiPart.Mask:
                    mask = (Mask)component;
                    break;
            }
        }
        if (mask == null || IsIn(rect, rect.Rect.Grow(-mask.Inset), screen, camera))
        {
            for (var i = o.ChildList.Count - 1; i >= 0; i--)
            {
                if (o.ChildList[i].Active && Search(o.ChildList[i], screen, camera, false, canvasTakes) is { } found)
                    return found;
            }
        }
        return canvasTakes && IsHit(o, rect, screen, camera) ? o : null;
    }

    private static bool IsHit(SceneObject o, RectTransform rect, Vector2 screen, Camera? camera)
    {
        if (s_sought != null && (o == s_sought || !Fills(rect, camera)))
            return o == s_sought;
        for (var i = 0; i < o.ComponentList.Count; i++)
        {
            if (o.ComponentList[i] is not { UiPart: UiPart.Graphic, Enabled: true, Doomed: false } part)
                continue;
            var graphic = (Graphic)part;
            if (graphic.MeetsPointers && ToLocal(rect, screen, camera, out var local) && graphic.IsAt(local) && PassesFilters(o, screen, camera))
                return true;
        }
        return false;
    }

    private static bool Fills(RectTransform rect, Camera? camera) =>
        IsIn(rect, rect.Rect, Vector2.One, camera) && IsIn(rect, rect.Rect, new Vector2(Device.ScreenWidth - 1, Device.ScreenHeight - 1), camera);

    private static bool PassesFilters(SceneObject o, Vector2 screen, Camera? camera)
    {
        for (var above = o; above != null; above = above.Parent)
        {
            for (var i = 0; i < above.ComponentList.Count; i++)
            {
                if (above.ComponentList[i] is IPointerFilter filter && above.ComponentList[i].Enabled && !filter.TakesPointerAt(screen, camera))
                    return false;
            }
        }
        return true;
    }

    private static bool IsIn(RectTransform rect, Rect area, Vector2 screen, Camera? camera) => ToLocal(rect, screen, camera, out var local) && area.Contains(local);

    private static bool ToLocal(RectTransform rect, Vector2 screen, Camera? camera, out Vector2 local)
    {
        if (camera != null)
            return CanvasCameras.ToLocal(rect, screen, camera, out local);
        var m = rect.WorldMatrix;
        var (x, y) = (screen.X - m.M41, screen.Y - m.M42);
        var area = m.M11 * m.M22 - m.M12 * m.M21;
        local = new Vector2((x * m.M22 - y * m.M21) / area, (y * m.M11 - x * m.M12) / area);
        return area != 0;
    }
}
