using System.Numerics;

namespace Zorth.Engine;

/// <summary>An island or a town: finely built near by, coarsely far off, its shade and sun baked in.</summary>
public sealed class MapPieceRenderer : Renderer
{
    /// <summary>How near the eye must be for the fine shape, and to see more than painted faces.</summary>
    private const float InSight = 40;

    private static float NearBy => Gpu.HasCard ? 40 : 14;

    /// <summary>Plaster with the whole relief of rock looks like marble.</summary>
    private static readonly Material s_land = MakeMaterial(), s_near = MakeNear(1), s_town = MakeNear(0.4f), s_pierced = MakeNear(1, true);

    private Mesh? m_near, m_far;
    private MapPiece? m_piece;

    private static Material MakeMaterial()
    {
        var material = new Material("solid") { Name = "land", Queue = 10 };
        material.SetKeyword("SUN", true);
        return material;
    }

    private static Material MakeNear(float relief, bool isPierced = false)
    {
        var material = MakeMaterial();
        material.SetKeyword("GRAIN", true);
        material.SetKeyword("HOLE", isPierced);
        material.Set("grain", LandTexture.Picture);
        material.Set("relief", relief);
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
        var isNear = distance < NearBy && !view.IsMirror;
        var isPierced = isNear && (ClearView.IsHiddenBy(WorldBounds) || ClearView.IsFarHiddenBy(WorldBounds));
        var variant = (distance < InSight && !view.IsMirror ? m_piece.IsTown ? s_town : isPierced ? s_pierced : s_near : s_land).Use(view.ViewProjection, OwnValues);
        Gpu.SetUniform(variant.World, Transform.WorldMatrix);
        (isNear ? m_near : m_far)!.Draw();
    }
}
