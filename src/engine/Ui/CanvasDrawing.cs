using System.Numerics;

namespace Zorth.Engine;

/// <summary>
/// Draws canvases. It collects the vertices of all graphics in one buffer and draws them in as few calls as their textures allow. Vertices of graphics
/// that haven't changed since the last frame are only copied.
/// </summary>
internal static class CanvasDrawing
{
    private struct Context
    {
        public float Opacity;
        public Rect Clip;
        public bool Interactable;
        public Colour? Content;
        public bool ContentOff;
    }

    private record struct Call(Texture? Texture, Material? Material, int From, int To, IDrawnOnCanvas? Own, float Opacity);

    /// <summary>How often collecting the vertices is tried again when the atlas was emptied: it can grow twice, and once more if one frame doesn't fit.</summary>
    private const int MaxTries = 5;

    private static readonly Rect s_everything = new(-1e9f, -1e9f, 2e9f, 2e9f);
    private static readonly Comparison<Canvas> s_byOrder = (a, b) => a.Order != b.Order ? a.Order.CompareTo(b.Order) : a.WakeIndex.CompareTo(b.WakeIndex);
    private static readonly List<Canvas> s_canvases = [];
    private static readonly List<Call> s_calls = [];
    private static readonly UiMesh s_mesh = new();
    private static Vertex[] s_corners = new Vertex[16384];
    private static int s_count;

    // The state of the canvas that is being drawn.
    private static bool s_flat;
    private static float s_pixelsPerUnit;
    private static Matrix4x4 s_toCanvas, s_toWorld;
    private static float s_pixelsPerWorldUnit;

    /// <summary>The number of draw calls in the last frame.</summary>
    public static int Calls { get; private set; }
    public static int Corners { get; private set; }

    /// <summary>The vertices of the last frame, four for each quad.</summary>
    public static ReadOnlySpan<Vertex> Painted => s_corners.AsSpan(0, s_count);

    /// <summary>The canvases to draw for a camera, or for the screen without one; those in front last.</summary>
    /// <param name="before">Whether to find those behind the solid objects of the world.</param>
    public static List<Canvas> Sorted(Camera? camera, bool before)
    {
        s_canvases.Clear();
        foreach (var canvas in Canvas.All)
        {
            if ((canvas.HasOwnOrder || canvas.IsRoot) && canvas.Camera == camera && (camera == null || canvas.Order < 0 == before) && canvas.Transform is RectTransform)
                s_canvases.Add(canvas);
        }
        s_canvases.Sort(s_byOrder);
        return s_canvases;
    }

    public static void Paint(Camera? camera, bool before)
    {
        var canvases = Sorted(camera, before);
        if (canvases.Count == 0)
            return;
        for (var tries = 0; tries < MaxTries; tries++)
        {
            var atlas = UiAtlas.Generation;
            s_count = 0;
            s_calls.Clear();
            foreach (var canvas in canvases)
                Add(canvas);
            // If the atlas was emptied meanwhile, the vertices collected before have wrong texture coordinates: try again.
            if (atlas == UiAtlas.Generation)
                break;
            if (tries > 0)
                UiAtlas.AllowGrowth();
        }
        Send();
    }

    private static void Send()
    {
        Calls = s_calls.Count;
        Corners = s_count;
        var view = Painter.View;
        foreach (var call in s_calls)
        {
            if (call.Own != null)
            {
                call.Own.PaintOnCanvas(call.Opacity);
                Painter.View = view;
            }
            else if (call.To > call.From)
                Painter.DrawQuads(s_corners.AsSpan(call.From, call.To - call.From), call.Texture ?? UiAtlas.Texture, call.Material);
        }
    }

    private static void Add(Canvas canvas)
    {
        var root = canvas.Root;
        s_flat = root.Camera == null;
        s_pixelsPerUnit = root.PixelsPerUnit;
        if (!s_flat)
        {
            s_toWorld = root.Transform.WorldMatrix;
            Matrix4x4.Invert(s_toWorld, out s_toCanvas);
            s_pixelsPerWorldUnit = root.Camera!.PixelsPerUnit(root.Transform.Position);
        }
        var above = canvas.Object.Parent;
        var context = new Context
        {
            Opacity = ControlGroup.OpacityOver(above),
            Interactable = above == null || ControlGroup.IsInteractable(above),
            Clip = s_flat ? new Rect(0, 0, Device.ScreenWidth, Device.ScreenHeight) : s_everything,
        };
        Walk(canvas.Object, context, true);
    }

    private static void Walk(SceneObject o, Context context, bool first)
    {
        if (o.Transform is not RectTransform rect && !first)
        {
            // Other objects, such as effects, can be children of widgets and are drawn in the same order.
            WalkOther(o, context);
            return;
        }
        var parts = 0;
        var components = o.ComponentList;
        for (var i = 0; i < components.Count; i++)
        {
            var component = components[i];
            if (component.UiPart == UiPart.None || !component.Enabled || component.Doomed)
                continue;
            parts |= 1 << (int)component.UiPart;
            switch (component.UiPart)
            {
                case UiPart.Group:
                    var group = (ControlGroup)component;
                    context.Opacity = group.IgnoresParents ? group.Opacity : context.Opacity * group.Opacity;
                    context.Interactable = group.Interactable && (context.Interactable || group.IgnoresParents);
                    break;
                case UiPart.Canvas when !first && ((Canvas)component).HasOwnOrder:
                    return;
            }
        }
        // Only now are all groups known that a control obeys: that of its own object may stand behind it.
        if ((parts & 1 << (int)UiPart.Control) != 0)
            TellControls(components, ref context);
        if (context.Opacity <= 0.001f)
            return;
        if ((parts & (1 << (int)UiPart.Graphic | 1 << (int)UiPart.Drawn)) != 0)
        {
            for (var i = 0; i < components.Count; i++)
            {
                if (components[i] is not { Enabled: true, Doomed: false } part)
                    continue;
                if (part.UiPart == UiPart.Graphic)
                    Draw((Graphic)part, context);
                else if (part.UiPart == UiPart.Drawn)
                    DrawOther((IDrawnOnCanvas)part, context);
            }
        }
        if (o.ChildList.Count == 0)
            return;
        if ((parts & 1 << (int)UiPart.Mask) != 0)
        {
            context.Clip = context.Clip.Intersect(MaskRect(o));
            if (context.Clip.Width <= 0 || context.Clip.Height <= 0)
                return;
        }
        for (var i = 0; i < o.ChildList.Count; i++)
        {
            if (o.ChildList[i].Active)
                Walk(o.ChildList[i], context, false);
        }
    }

    private static void TellControls(List<Component> components, ref Context context)
    {
        for (var i = 0; i < components.Count; i++)
        {
            if (components[i] is not { UiPart: UiPart.Control, Enabled: true, Doomed: false } part)
                continue;
            var control = (Control)part;
            control.TellGroups(context.Interactable);
            if (control.Style != null)
                (context.Content, context.ContentOff) = (control.ContentColour, control.State == ControlState.Off);
        }
    }

    private static void WalkOther(SceneObject o, in Context context)
    {
        for (var i = 0; i < o.ComponentList.Count; i++)
        {
            if (o.ComponentList[i] is { UiPart: UiPart.Drawn, Enabled: true, Doomed: false } part)
                DrawOther((IDrawnOnCanvas)part, context);
        }
        for (var i = 0; i < o.ChildList.Count; i++)
        {
            if (o.ChildList[i].Active)
                Walk(o.ChildList[i], context, false);
        }
    }

    private static void DrawOther(IDrawnOnCanvas part, in Context context) =>
        s_calls.Add(new Call(null, null, s_count, s_count, part, context.Opacity));

    /// <summary>The rectangle of a mask, in pixels or, on a canvas with a camera, in the canvas's coordinates.</summary>
    public static Rect MaskRect(SceneObject o)
    {
        var rect = o.Rect.Rect;
        if (o.Get<Mask>() is { Inset: not 0 } mask)
            rect = rect.Grow(-mask.Inset);
        var matrix = o.Transform.WorldMatrix;
        if (!s_flat)
            matrix *= s_toCanvas;
        return Around(rect, matrix);
    }

    public static Rect Around(Rect rect, in Matrix4x4 matrix)
    {
        var a = Vector3.Transform(new Vector3(rect.Min, 0), matrix);
        var b = Vector3.Transform(new Vector3(rect.Max, 0), matrix);
        if (matrix.M12 == 0 && matrix.M21 == 0)
            return Rect.Between(new Vector2(a.X, a.Y), new Vector2(b.X, b.Y));
        var c = Vector3.Transform(new Vector3(rect.Min.X, rect.Max.Y, 0), matrix);
        var d = Vector3.Transform(new Vector3(rect.Max.X, rect.Min.Y, 0), matrix);
        var (min, max) = (Vector3.Min(Vector3.Min(a, b), Vector3.Min(c, d)), Vector3.Max(Vector3.Max(a, b), Vector3.Max(c, d)));
        return new Rect(min.X, min.Y, max.X - min.X, max.Y - min.Y);
    }

    private static void Draw(Graphic graphic, in Context context)
    {
        graphic.SetControlColour(context.Content != null && graphic.FollowsControl(context.ContentOff) ? context.Content : null);
        var cache = graphic.Cache;
        var transform = graphic.Transform;
        var matrix = transform.WorldMatrix;
        var moved = cache.Version != transform.Version || !s_flat;
        if (moved)
        {
            cache.Version = transform.Version;
            var scale = ScaleOf(s_flat ? matrix : matrix * s_toCanvas);
            // The position of the rectangle matters too, since shapes are relative to the pivot.
            var area = ((RectTransform)transform).Rect;
            if (scale != cache.Scale || area != cache.Area)
                (cache.Scale, cache.Area, cache.IsStale) = (scale, area, true);
        }
        var seenElsewhere = moved || cache.Opacity != context.Opacity || cache.Clip != context.Clip;
        if ((seenElsewhere || cache.IsStale) && IsOutside(graphic, matrix, context.Clip))
        {
            // It is outside: skip it until something changes.
            (cache.SeenCount, cache.Opacity, cache.Clip) = (0, -1, context.Clip);
            return;
        }
        if (cache.IsStale || cache.Atlas != UiAtlas.Generation)
        {
            Build(graphic, cache);
            seenElsewhere = true;
        }
        if (cache.OwnCount == 0)
            return;
        if (seenElsewhere)
        {
            (cache.Opacity, cache.Clip) = (context.Opacity, context.Clip);
            AddToFrame(graphic, cache, matrix);
        }
        if (cache.SeenCount > 0)
            Append(graphic, cache);
    }

    private static bool IsOutside(Graphic graphic, in Matrix4x4 matrix, Rect clip)
    {
        var reach = graphic.Reach;
        return !float.IsInfinity(reach) && !Around(graphic.Rect.Rect.Grow(reach), s_flat ? matrix : matrix * s_toCanvas).Overlaps(clip);
    }

    /// <summary>
    /// The resolution, in pixels per unit, at which sprites and glyphs are drawn into the atlas. For the canvas's own scale it is exact. Objects with other
    /// scales are rounded to a few steps, so that an animated size doesn't fill the atlas.
    /// </summary>
    private static float ScaleOf(in Matrix4x4 matrix)
    {
        var own = MathF.Sqrt(matrix.M11 * matrix.M11 + matrix.M12 * matrix.M12);
        var unit = s_pixelsPerUnit;
        if (!s_flat)
        {
            var step = MathF.Sqrt(s_toWorld.M11 * s_toWorld.M11 + s_toWorld.M12 * s_toWorld.M12 + s_toWorld.M13 * s_toWorld.M13) * s_pixelsPerWorldUnit;
            unit = MathF.Pow(2, MathF.Ceiling(MathF.Log2(Math.Clamp(step, 0.02f, 50)) * 4) / 4);
            own *= unit;
        }
        var relative = own / unit;
        if (relative < 0.01f)
            return unit * 0.25f;
        return Math.Abs(relative - 1) < 0.005f ? unit : unit * MathF.Pow(2, Math.Clamp(MathF.Round(MathF.Log2(relative) * 3), -9, 6) / 3);
    }

    private static void Build(Graphic graphic, GraphicCache cache)
    {
        s_mesh.Clear();
        s_mesh.Scale = cache.Scale;
        cache.IsStale = false;
        // If building it empties the atlas, its first glyphs are lost. This is the number from before, so it will be built again.
        cache.Atlas = UiAtlas.Generation;
        SlowSprites.WasMissing = false;
        try
        {
            graphic.Build(s_mesh);
            if (SlowSprites.WasMissing)
                SlowSprites.Wait(graphic);
        }
        catch (Exception e)
        {
            Log.Exception(e, graphic);
            s_mesh.Clear();
        }
        cache.OwnCount = s_mesh.Count;
        if (cache.Own.Length < s_mesh.Count)
            cache.Own = new Vertex[s_mesh.Count + s_mesh.Count / 4];
        s_mesh.Corners.CopyTo(cache.Own);
    }

    /// <summary>Adds the shapes of a graphic to the frame: moved to their position, clipped by the masks, and with the opacity of the groups above.</summary>
    private static void AddToFrame(Graphic graphic, GraphicCache cache, Matrix4x4 matrix)
    {
        if (!s_flat)
            matrix *= s_toCanvas;
        var straight = matrix is { M12: 0, M21: 0 };
        // Shapes are aligned to whole pixels relative to the pivot: so if the pivot is on a whole pixel too, edges are sharp.
        if (s_flat && straight && Math.Abs(matrix.M11 - cache.Scale) < 0.0005f)
            (matrix.M41, matrix.M42) = (MathF.Round(matrix.M41), MathF.Round(matrix.M42));
        var (min, max) = (cache.Clip.Min, cache.Clip.Max);
        if (cache.Seen.Length < cache.OwnCount)
            cache.Seen = new Vertex[cache.OwnCount + cache.OwnCount / 4];
        var seen = 0;
        var opacity = cache.Opacity;
        var adds = graphic.IsAdditive;
        Span<Vertex> quad = stackalloc Vertex[4];
        for (var i = 0; i < cache.OwnCount; i += 4)
        {
            var (low, high) = (new Vector2(float.MaxValue), new Vector2(float.MinValue));
            for (var k = 0; k < 4; k++)
            {
                var corner = cache.Own[i + k];
                var (x, y) = (corner.Position.X, corner.Position.Y);
                var at = straight ? new Vector2(x * matrix.M11 + matrix.M41, y * matrix.M22 + matrix.M42)
                    : new Vector2(x * matrix.M11 + y * matrix.M21 + matrix.M41, x * matrix.M12 + y * matrix.M22 + matrix.M42);
                corner.Position = new Vector3(at, 0);
                if (opacity < 0.999f)
                    corner.Colour = UiMesh.Fade(corner.Colour, opacity);
                if (adds)
                    corner.Colour &= 0xFFFFFF;
                quad[k] = corner;
                low = Vector2.Min(low, at);
                high = Vector2.Max(high, at);
            }
            if (low.X >= max.X || low.Y >= max.Y || high.X <= min.X || high.Y <= min.Y)
                continue;
            if (low.X >= min.X && low.Y >= min.Y && high.X <= max.X && high.Y <= max.Y)
            {
                EnsureCapacity(cache, seen + 4);
                quad.CopyTo(cache.Seen.AsSpan(seen));
                seen += 4;
            }
            else
            {
                seen = Cut(cache, seen, quad, min, max);
            }
        }
        cache.SeenCount = seen;
        if (s_flat)
            return;
        for (var i = 0; i < seen; i++)
            cache.Seen[i].Position = Vector3.Transform(cache.Seen[i].Position, s_toWorld);
    }

    private static void EnsureCapacity(GraphicCache cache, int count)
    {
        if (cache.Seen.Length < count)
            Array.Resize(ref cache.Seen, count * 3 / 2 + 4);
    }

    private static int Cut(GraphicCache cache, int seen, ReadOnlySpan<Vertex> quad, Vector2 min, Vector2 max)
    {
        Span<Vertex> a = stackalloc Vertex[10], b = stackalloc Vertex[10];
        var count = UiMesh.Clip(quad, a, min, Vector2.UnitX);
        count = UiMesh.Clip(a[..count], b, min, Vector2.UnitY);
        count = UiMesh.Clip(b[..count], a, max, -Vector2.UnitX);
        count = UiMesh.Clip(a[..count], b, max, -Vector2.UnitY);
        for (var i = 1; i < count - 1; i += 2)
        {
            EnsureCapacity(cache, seen + 4);
            cache.Seen[seen] = b[0];
            cache.Seen[seen + 1] = b[i];
            cache.Seen[seen + 2] = b[i + 1];
            cache.Seen[seen + 3] = b[Math.Min(i + 2, count - 1)];
            seen += 4;
        }
        return seen;
    }

    private static void Append(Graphic graphic, GraphicCache cache)
    {
        if (s_count + cache.SeenCount > s_corners.Length)
            Array.Resize(ref s_corners, Math.Max(s_corners.Length * 2, s_count + cache.SeenCount));
        cache.Seen.AsSpan(0, cache.SeenCount).CopyTo(s_corners.AsSpan(s_count));
        var (texture, material) = (graphic.Surface, graphic.Material);
        if (s_calls.Count == 0 || s_calls[^1] is var last && (last.Own != null || last.Texture != texture || last.Material != material))
            s_calls.Add(new Call(texture, material, s_count, s_count, null, 1));
        s_count += cache.SeenCount;
        s_calls[^1] = s_calls[^1] with { To = s_count };
    }

    public static void Reset()
    {
        s_calls.Clear();
        s_canvases.Clear();
        s_count = 0;
    }
}
