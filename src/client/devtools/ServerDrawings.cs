/*
 * Turns debugging messages of the server into scene objects below this one. OnCreate subscribes a
 * handler for each kind of message, and all but the water snapshot draw through DrawLine. Points,
 * boxes and the snapshot stay until the next message of their kind replaces them, which is why
 * their objects are kept in fields. Lines, trajectories and the navigation mesh get a lifetime
 * instead and vanish by themselves.
 */
using Zorth.Client.Battle.Sim;
using Zorth.Client.Net;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Motion;
using Zorth.Rules.Net;
using Zorth.Rules.Waves;
using Vector3 = System.Numerics.Vector3;

namespace Zorth.Client.DevTools;

/// <summary>Draws lines, boxes and other geometry that a server sends for debugging.</summary>
public sealed class ServerDrawings : Behaviour
{
    private const float LineWidth = 0.03f;

    private static readonly Colour s_yellow = new(1, 0.92156863f, 0.015686275f), s_cyan = new(0, 1, 1), s_blue = new(0, 0, 1), s_red = new(1, 0, 0), s_green = new(0, 1, 0);

    private readonly List<SceneObject> m_debugVectors = [], m_debugOBBs = [];
    private SceneObject? m_waterSnapshot;

    protected override void OnCreate()
    {
        this.Listen<DebugVecs>(OnDebugVecs);
        this.Listen<DebugLines>(OnDebugLines);
        this.Listen<DebugOBBs>(OnDebugOBBs);
        this.Listen<DebugBulletTrajectory>(OnDebugBulletTrajectory);
        this.Listen<DebugWaterSnapshot>(OnDebugWaterSnapshot);
        this.Listen<DebugNavMesh>(OnDebugNavMesh);
    }

    /// <summary>
    /// Joins the points in their order, so a closed outline must repeat its first point at the end.
    /// Without seconds the line stays until the caller destroys it.
    /// </summary>
    private SceneObject DrawLine(Colour colour, float? seconds, params ReadOnlySpan<Vector3> points)
    {
        var line = new SceneObject("Debug line");
        var renderer = line.AddComponent<LineRenderer>();
        foreach (var point in points)
            renderer.Points.Add(point);
        renderer.Colours.Add(new ColourKey(0, colour));
        renderer.StartWidth = renderer.EndWidth = LineWidth;
        line.SetParent(Object);
        // The life is at least one fixed step, so that a duration of 0 still leaves the line a
        // moment to be seen.
        if (seconds is { } life)
            line.Destroy(MathF.Max(life, GameTime.FixedDelta));
        return line;
    }

    private static void DestroyAll(List<SceneObject> shown)
    {
        foreach (var old in shown)
            old.Destroy();
        shown.Clear();
    }

    private void OnDebugVecs(DebugVecs message)
    {
        // The old strokes go before the new ones are read, so a message without values clears the
        // display.
        DestroyAll(m_debugVectors);
        foreach (var point in message.values)
        {
            var at = point.ToEngine();
            m_debugVectors.Add(DrawLine(s_cyan, null, at, at + new Vector3(0, 0.2f, 0)));
        }
    }

    private void OnDebugLines(DebugLines message)
    {
        foreach (var line in message.values)
            DrawLine(s_yellow, 1, line.a!.ToEngine(), line.b!.ToEngine());
    }

    private void OnDebugOBBs(DebugOBBs message)
    {
        DestroyAll(m_debugOBBs);
        foreach (var box in message.values)
        {
            var (centre, extent, turn) = (box.aabb!.centre!.ToEngine(), box.aabb.extent!.ToEngine(), box.orientation!.ToEngine());
            for (var corner = 0; corner < 8; corner++)
            {
                // The three bits of the corner choose the signs of x, y and z, so 0 to 7 reach all
                // eight corners: 5, binary 101, gives (1, -1, 1).
                var sign = new Vector3((corner & 1) * 2 - 1, (corner >> 1 & 1) * 2 - 1, (corner >> 2) * 2 - 1);
                // The strokes run from the centre to the corners, not along the edges; the extent
                // counts as half the box's size.
                m_debugOBBs.Add(DrawLine(s_cyan, null, centre, centre + Vector3.Transform(extent * sign, turn)));
            }
        }
    }

    private void OnDebugBulletTrajectory(DebugBulletTrajectory message)
    {
        if (message.line is { a: { } a, b: { } b })
            DrawLine(SceneExtensions.FromU32(message.colour), message.duration, a.ToEngine(), b.ToEngine());
    }

    private void OnDebugNavMesh(DebugNavMesh message)
    {
        // The shapes vanish soon after the messages stop, so a lasting picture needs a steady
        // stream of them.
        const float seconds = 0.034f;
        Vector3 At(Vector2 p, float height) => new(p.x, height, p.y);
        void Triangle(DebugNavMesh.Triangle t, Colour colour, float height) =>
            DrawLine(colour, seconds, At(t.a!, height), At(t.b!, height), At(t.c!, height), At(t.a!, height));
        // The heights rise by 0.1 from the cell up to the last triangle, which keeps shared edges
        // apart and puts that triangle on top.
        if (message.cell is { } cell)
            DrawLine(s_blue, seconds, At(cell.a!, -0.2f), At(cell.b!, -0.2f), At(cell.c!, -0.2f), At(cell.d!, -0.2f), At(cell.a!, -0.2f));
        foreach (var triangle in message.in_cell)
            Triangle(triangle, s_red, -0.1f);
        foreach (var triangle in message.adj)
            Triangle(triangle, s_yellow, 0);
        if (message.on is { } on)
            Triangle(on, s_green, 0.1f);
    }

    /// <summary>Draws the sea as it was at a frame of the server, to compare it with the one that is shown.</summary>
    private void OnDebugWaterSnapshot(DebugWaterSnapshot message)
    {
        const int cells = 74;
        if (SubdivisionWater.Instance is not { } water)
            return;
        var time = ShipSimulation.WaveTime(message.frame);
        var points = new Vector3[(cells + 1) * (cells + 1)];
        var triangles = new List<int>();
        for (var i = 0; i < points.Length; i++)
        {
            // There are 75 points a side, centred on the origin: column 0 lies at -37 steps,
            // column 37 at 0 and column 74 at 37.
            var (x, z) = ((i % (cells + 1) - cells / 2) * WaveField.StepSize, (i / (cells + 1) - cells / 2) * WaveField.StepSize);
            points[i] = new Vector3(x, water.Height(x, z, time), z);
            // The last column and row start no cell. Elsewhere two triangles with the same winding
            // share a diagonal: point 0 gives 0, 75, 1 and 1, 75, 76.
            if (i % (cells + 1) < cells && i / (cells + 1) < cells)
                triangles.AddRange([i, i + cells + 1, i + 1, i + 1, i + cells + 1, i + cells + 2]);
        }
        m_waterSnapshot?.Destroy();
        m_waterSnapshot = new SceneObject("Water snapshot");
        m_waterSnapshot.AddComponent<MeshRenderer>(r => r.Mesh = new Mesh { Name = "water snapshot", Positions = points, Triangles = [.. triangles] });
        m_waterSnapshot.SetParent(Object);
    }
}
