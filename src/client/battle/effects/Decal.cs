/*
 * Draws a textured grid over the square around its object and sets the grid's corners to the
 * height of the water in each late update. The setters and movement only cause a rebuild, which
 * BuildMesh does in the next late update; otherwise only the positions are uploaded. The mesh is
 * made when the mark is first enabled and kept while it is disabled. All marks share one generated
 * texture.
 */
using System.Numerics;
using Zorth.Client.Battle.Sim;
using Zorth.Engine;
using Zorth.Rules.Waves;

namespace Zorth.Client.Battle.SeaEffects;

/// <summary>A round mark on the water that follows the waves.</summary>
[UpdateOrder(UpdateOrders.Decals)]
public sealed class Decal : Behaviour
{
    /// <summary>The size of a cell in the mark's mesh: half of one in the grid of the waves.</summary>
    private const float Cell = WaveField.StepSize / 2;

    /// <summary>The height above the water, so that the coarser mesh of the sea doesn't cover the mark.</summary>
    private const float Lift = 0.05f;

    private static Texture? s_circle;

    [Bound] private float m_radius = 1;
    [Bound] private Colour m_colour = Colour.White;
    private FlatMesh? m_mesh;
    private bool m_meshIsDirty = true;
    private Vector3 m_position;
    private (int MinX, int MinZ, int MaxX, int MaxZ) m_cells;
    private int m_corners;

    public float Radius => m_radius;

    public void SetRadius(float radius)
    {
        // Or-ing keeps an earlier change pending until the next rebuild, even if this call changes
        // nothing.
        m_meshIsDirty |= radius != m_radius;
        m_radius = radius;
    }

    public void SetColour(Colour colour)
    {
        m_meshIsDirty |= colour != m_colour;
        m_colour = colour;
    }

    protected override void OnEnable()
    {
        m_mesh ??= new FlatMesh(Object, Circle);
        m_mesh.Shown = true;
    }

    protected override void OnDisable() => m_mesh?.Shown = false;

    protected override void OnDestroy() => m_mesh?.Dispose();

    protected override void OnLateUpdate()
    {
        // A radius of zero must not reach BuildMesh, which divides by it.
        if (m_mesh is not { } mesh || SubdivisionWater.Instance is not { } water || m_radius <= 0)
            return;
        var at = Transform.Position;
        // The limit is a squared distance, so a move of more than 0.00001 units rebuilds the grid.
        var rebuilt = m_meshIsDirty || Vector3.DistanceSquared(at, m_position) > 1e-10f;
        if (rebuilt)
            BuildMesh(mesh, at);
        // The arrays only grow, so after a larger mark they hold old corners past this count.
        var corners = mesh.Positions.AsSpan(0, m_corners);
        water.Height(corners);
        foreach (ref var corner in corners)
            corner.Y += Lift;
        if (!rebuilt)
            mesh.UploadPositions();
    }

    private void BuildMesh(FlatMesh mesh, Vector3 at)
    {
        (m_position, m_meshIsDirty) = (at, false);
        // Rounding outwards to whole cells keeps the square covered: an extent from 2.3 to 5.6
        // cells becomes 2 to 6, which makes 5 columns of corners.
        m_cells = ((int)MathF.Floor((at.X - m_radius) / Cell), (int)MathF.Floor((at.Z - m_radius) / Cell),
            (int)MathF.Ceiling((at.X + m_radius) / Cell), (int)MathF.Ceiling((at.Z + m_radius) / Cell));
        var (columns, rows) = (m_cells.MaxX - m_cells.MinX + 1, m_cells.MaxZ - m_cells.MinZ + 1);
        m_corners = columns * rows;
        mesh.Reserve(m_corners, (columns - 1) * (rows - 1) * 6);
        // The picture covers the square around the mark.
        var (share, paint) = (0.5f / m_radius, m_colour.Premultiplied);
        for (var i = 0; i < m_corners; i++)
        {
            var (x, z) = ((m_cells.MinX + i % columns) * Cell, (m_cells.MinZ + i / columns) * Cell);
            mesh.Positions[i] = new Vector3(x, 0, z);
            // The centre maps to 0.5 and the square's edges to 0 and 1. Corners rounded outwards
            // fall beyond that, where the texture's transparent border shows.
            mesh.Uv[i] = new Vector2((x - at.X + m_radius) * share, (z - at.Z + m_radius) * share);
            mesh.Colours[i] = paint;
        }
        // Subtracting the object's height puts the centre of the bounds at height 0, where the
        // corners are built, even if the object is higher or lower.
        mesh.Bounds = Bounds.Around(new Vector3(0, -at.Y, 0), new Vector3(2 * m_radius, 2, 2 * m_radius));
        mesh.Upload(mesh.WriteGridTriangles(columns, rows));
    }

    /// <summary>The texture: a bright rim round a faint disc. Its border is transparent, since it is repeated beyond the texture.</summary>
    private static Texture Circle
    {
        get
        {
            if (s_circle != null)
                return s_circle;
            const int size = 128;
            var pixels = new byte[size * size * 4];
            for (var i = 0; i < size * size; i++)
            {
                // A distance of 1 is 62 pixels from the centre, which leaves 2 clear pixels at the
                // border.
                var distance = Vector2.Distance(new Vector2(i % size + 0.5f, i / size + 0.5f), new Vector2(size / 2f)) / (size / 2f - 2);
                // The rim is brightest at 0.92 and fades to nothing at 0.84 and 1; at 0.88 it is
                // 0.5.
                var rim = Math.Clamp(1 - MathF.Abs(distance - 0.92f) / 0.08f, 0, 1);
                var alpha = distance >= 1 ? 0 : MathF.Max(0.22f, rim);
                // All four channels get the same value, which is white premultiplied with its
                // alpha.
                pixels.AsSpan(i * 4, 4).Fill((byte)(alpha * 255));
            }
            return s_circle = new Texture(size, size, pixels) { Name = "mark", Mipmaps = true };
        }
    }
}
