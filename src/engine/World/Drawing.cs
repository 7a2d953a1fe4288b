/*
 * Draws a frame camera by camera. DrawFrame sets the light, collects and sorts the cameras, runs
 * DrawCamera for those with textures and then for those on the screen, and ends with the canvas
 * pass that has no camera. DrawCamera lets Choose fill the shared arrays s_solid and s_clear from
 * index 0, tells those renderers that they are seen, and paints them between two canvas passes. As
 * the arrays hold one camera's choice at a time, DrawCamera must not be called from within itself.
 */
using System.Numerics;

namespace Zorth.Engine;

/// <summary>Draws the frame. Without a window everything else still happens, such as finding the visible objects.</summary>
internal static class Drawing
{
    /// <summary>
    /// List.Sort isn't stable, so WakeIndex decides between cameras of equal Order; otherwise they
    /// could swap places.
    /// </summary>
    private static readonly Comparison<Camera> s_byOrder = (a, b) => a.Order != b.Order ? a.Order.CompareTo(b.Order) : a.WakeIndex.CompareTo(b.WakeIndex);
    private static readonly List<Camera> s_cameras = [];
    private static Renderer[] s_solid = new Renderer[256], s_clear = new Renderer[256];
    /// <summary>
    /// Each key belongs to the renderer at the same index, so both arrays must grow and be sorted
    /// together. Doubles are needed: near 1e10 a float moves in steps of 1024, which would swallow
    /// the distance.
    /// </summary>
    private static double[] s_solidKeys = new double[256], s_clearKeys = new double[256];
    private static readonly Vector4[] s_planes = new Vector4[6];

    static Drawing() => Physics.Connect();

    /// <summary>Whether drawing is switched off, as while the window is minimised.</summary>
    public static bool IsOff { get; set; }

    public static void DrawFrame()
    {
        if (IsOff)
            return;
        Light.Apply();
        Collect();
        // Cameras that draw into textures come first, since targets can't be nested.
        foreach (var camera in s_cameras)
        {
            if (camera.Target != null)
                DrawCamera(camera);
        }
        // The cameras before may have left a texture as the target.
        UseScreen();
        // Clear the screen, unless the first camera fills it anyway.
        if (Gpu.IsReady && s_cameras.Find(c => c.Target == null) is not { Background: not null })
            Gpu.Clear(Colour.Black, true);
        foreach (var camera in s_cameras)
        {
            if (camera.Target == null)
                DrawCamera(camera);
        }
        UseScreen();
        // Scales pixels to the range from -1 to 1: on a screen 800 wide, x = 0 becomes -1, 400
        // becomes 0 and 800 becomes 1.
        Painter.View = ScreenView();
        CanvasDrawing.Paint(null, false);
    }

    private static void Collect()
    {
        s_cameras.Clear();
        foreach (var camera in Camera.AllList)
        {
            if (camera.Draws)
                s_cameras.Add(camera);
        }
        s_cameras.Sort(s_byOrder);
    }

    /// <summary>All cameras that draw to the screen, the front one first.</summary>
    public static IReadOnlyList<Camera> FrontToBack()
    {
        Collect();
        // Higher orders are drawn later and so lie in front, hence the reversal. The result is the
        // shared list itself: the next Collect overwrites it, and calling this inside DrawFrame's
        // loops would change the list they are walking.
        s_cameras.RemoveAll(c => c.Target != null);
        s_cameras.Reverse();
        return s_cameras;
    }

    private static void UseScreen()
    {
        if (Gpu.IsReady)
            Gpu.UseTarget(0, Device.ScreenWidth, Device.ScreenHeight);
    }

    public static void DrawCamera(Camera camera)
    {
        var viewProjection = camera.ViewProjection;
        var count = Choose(camera, viewProjection);
        // This happens before the target is chosen, so OnSeen may switch to another target, and it
        // happens without a window too.
        TellSeen(s_solid.AsSpan(0, count.Solid), camera);
        TellSeen(s_clear.AsSpan(0, count.Clear), camera);
        if (Gpu.IsReady)
        {
            if (camera.Target is { } target)
                Gpu.UseTarget(target.Framebuffer, target.Width, target.Height);
            else
                UseScreen();
            Gpu.Clear(camera.Background, true);
        }
        Painter.View = viewProjection;
        CanvasDrawing.Paint(camera, true);
        if (Gpu.IsReady)
        {
            var view = new DrawView(camera, viewProjection, camera.Transform.Right, camera.Transform.Up, camera.Transform.Position, 1);
            ShaderValues.Global.Set("eye", view.Eye);
            ClearView.Apply(view);
            // This must precede the solid objects: while the backdrop is in use, Paint leaves out
            // still renderers.
            Backdrop.Paint(view, s_solid.AsSpan(0, count.Solid));
            Paint(s_solid, count.Solid, view);
            Paint(s_clear, count.Clear, view);
        }
        Painter.View = viewProjection;
        CanvasDrawing.Paint(camera, false);
        camera.RaiseRendered();
        // Otherwise the arrays would keep renderers, and with them their scene, in memory.
        Array.Clear(s_solid, 0, count.Solid);
        Array.Clear(s_clear, 0, count.Clear);
    }

    /// <summary>Draws the reflection of all solid objects in calm water. Call it before the camera draws.</summary>
    public static void DrawMirror(Camera camera, RenderTexture target)
    {
        if (!Gpu.IsReady)
            return;
        Gpu.UseTarget(target.Framebuffer, target.Width, target.Height);
        Gpu.Clear(Colour.Clear, true);
        Gpu.IsMirrored = true;
        // The flip is applied to world coordinates, before the camera's matrix: a point at height
        // 3 is drawn where one at -3 would be.
        var view = new DrawView(camera, Matrix4x4.CreateScale(1, -1, 1) * camera.ViewProjection, camera.Transform.Right, camera.Transform.Up, camera.Transform.Position, 1, true);
        ShaderValues.Global.Set("eye", view.Eye);
        var isLandThere = Backdrop.PaintMirror(view, target, Renderer.All);
        foreach (var renderer in Renderer.All)
        {
            if (isLandThere && renderer.IsStill)
                continue;
            // The pattern's "or" binds tighter than "&&", so the conditions apply to all three
            // types. SeenBy is set by Choose and names the last camera that picked the renderer.
            if (renderer is MeshRenderer or ModelRenderer or MapPieceRenderer && !renderer.OnCanvas && !renderer.IsTransparent && renderer.SeenBy == camera && renderer.IsVisible)
                renderer.Paint(view);
        }
        Gpu.IsMirrored = false;
    }

    private static void Paint(Renderer[] renderers, int count, in DrawView view)
    {
        for (var i = 0; i < count; i++)
        {
            if (renderers[i].IsStill && Backdrop.IsUsed)
                continue;
            // Quads collected so far must be drawn before a renderer that doesn't batch, or the
            // sorted order would be lost.
            if (!renderers[i].IsBatched)
                QuadBatch.Flush();
            // Catching per renderer lets the rest of the frame go on after one fails.
            try { renderers[i].Paint(view); }
            catch (Exception e) { Log.Exception(e, renderers[i]); }
        }
        QuadBatch.Flush();
    }

    private static void TellSeen(ReadOnlySpan<Renderer> renderers, Camera camera)
    {
        foreach (var renderer in renderers)
        {
            try { renderer.OnSeen(camera); }
            catch (Exception e) { Log.Exception(e, renderer); }
        }
    }

    /// <summary>Finds and sorts the objects that a camera sees: solid ones from near to far, since hidden pixels are then skipped, transparent ones from far to near.</summary>
    private static (int Solid, int Clear) Choose(Camera camera, in Matrix4x4 viewProjection)
    {
        Planes(viewProjection);
        var (solid, clear) = (0, 0);
        var (eye, ahead) = (camera.Transform.Position, camera.Transform.Forward);
        foreach (var renderer in Renderer.All)
        {
            // The shift binds tighter than "&": layer 3 tests the bit of value 8.
            if (renderer.OnCanvas || renderer.Doomed || (camera.Layers & 1 << renderer.Object.Layer) == 0)
                continue;
            var bounds = renderer.WorldBounds;
            if (!IsInside(bounds))
                continue;
            renderer.SeenInFrame = GameTime.Frame;
            renderer.SeenBy = camera;
            // Measured along the view direction to the centre of the bounds, so it can be negative
            // for a large object around the eye.
            var distance = Vector3.Dot(bounds.Centre - eye, ahead);
            // Keys sort upwards: Queue outweighs Order, which outweighs distance. In queue 0 with
            // order 1, distance 500 gives 99500 and distance 30 gives 99970, so the farther one is
            // painted first.
            if (renderer.IsTransparent)
                Add(ref s_clear, ref s_clearKeys, ref clear, renderer, renderer.Queue * 1e9 + renderer.Order * 1e5 - distance);
            else
                Add(ref s_solid, ref s_solidKeys, ref solid, renderer, renderer.Queue * 1e9 + distance);
        }
        Array.Sort(s_solidKeys, s_solid, 0, solid);
        Array.Sort(s_clearKeys, s_clear, 0, clear);
        return (solid, clear);
    }

    /// <summary>
    /// The arrays are passed by reference because Resize replaces them; the 257th renderer makes
    /// 512 places of 256.
    /// </summary>
    private static void Add(ref Renderer[] list, ref double[] keys, ref int count, Renderer renderer, double key)
    {
        if (count == list.Length)
        {
            Array.Resize(ref list, count * 2);
            Array.Resize(ref keys, count * 2);
        }
        list[count] = renderer;
        keys[count++] = key;
    }

    /// <summary>
    /// Vectors are rows here, so each column yields one clip coordinate. A point is in view if -w ≤
    /// x ≤ w, that is w + x ≥ 0 and w - x ≥ 0, and likewise for y and z. The planes aren't
    /// normalised, since IsInside needs only the sign.
    /// </summary>
    private static void Planes(in Matrix4x4 m)
    {
        var x = new Vector4(m.M11, m.M21, m.M31, m.M41);
        var y = new Vector4(m.M12, m.M22, m.M32, m.M42);
        var z = new Vector4(m.M13, m.M23, m.M33, m.M43);
        var w = new Vector4(m.M14, m.M24, m.M34, m.M44);
        (s_planes[0], s_planes[1], s_planes[2]) = (w + x, w - x, w + y);
        (s_planes[3], s_planes[4], s_planes[5]) = (w - y, w + z, w - z);
    }

    /// <summary>
    /// Rejects a box only if it lies wholly outside one plane. A box near a corner of the view may
    /// pass unseen, which costs time but loses nothing.
    /// </summary>
    private static bool IsInside(in Bounds bounds)
    {
        foreach (var plane in s_planes)
        {
            // Test the corner that lies furthest inside the plane.
            var corner = new Vector3(plane.X > 0 ? bounds.Max.X : bounds.Min.X, plane.Y > 0 ? bounds.Max.Y : bounds.Min.Y, plane.Z > 0 ? bounds.Max.Z : bounds.Min.Z);
            if (plane.X * corner.X + plane.Y * corner.Y + plane.Z * corner.Z + plane.W < 0)
                return false;
        }
        return true;
    }

    /// <summary>The matrix from pixels, counted from the lower left corner, to the picture.</summary>
    public static Matrix4x4 ScreenView() =>
        Matrix4x4.CreateScale(2f / Device.ScreenWidth, 2f / Device.ScreenHeight, 0) * Matrix4x4.CreateTranslation(-1, -1, 0);

    public static void Reset()
    {
        // Clears whole arrays but keeps their grown size; the keys can stay, as Choose counts from
        // 0 again.
        Array.Clear(s_solid);
        Array.Clear(s_clear);
        IsOff = false;
        s_cameras.Clear();
        Renderer.All.Clear();
        Backdrop.Reset();
    }
}
