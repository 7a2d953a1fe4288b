using System.Numerics;

namespace Zorth.Engine;

/// <summary>An island or a town: finely built near by, coarsely far off, its shade and sun baked in.</summary>
public sealed class MapPieceRenderer : Renderer
{
    private static readonly Material s_land = MakeMaterial();

    private Mesh? m_near, m_far;
    private MapPiece? m_piece;

    private static Material MakeMaterial()
    {
        var material = new Material("solid") { Name = "land", Queue = 10 };
        material.SetKeyword("SUN", true);
        return material;
    }

    public MapPiece? Piece
    {
        get => m_piece;
        set
        {
            m_piece = value;
            m_near = value == null ? null : Mesh.From(value.Near);
            m_far = value == null || value.Far == value.Near ? m_near : Mesh.From(value.Far);
        }
    }

    internal override bool IsStill => true;

    private protected override Material DefaultMaterial() => s_land;

    public override Bounds WorldBounds => m_near?.Bounds.Transformed(Transform.WorldMatrix) ?? default;

    internal override void Paint(in DrawView view)
    {
        if (m_piece == null)
            return;
        var distance = Vector3.Distance(view.Eye, m_piece.Middle) - m_piece.Radius;
        var variant = Used.Use(view.ViewProjection, OwnValues);
        Gpu.SetUniform(variant.World, Transform.WorldMatrix);
        (distance < 13 && !view.IsMirror ? m_near : m_far)!.Draw();
    }
}
