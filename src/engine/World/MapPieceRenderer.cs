using System.Numerics;

namespace Zorth.Engine;

/// <summary>Draws an island or a group of buildings, with more detail near the camera; its shading is precomputed.</summary>
public sealed class MapPieceRenderer : Renderer
{
    /// <summary>The distance up to which the detailed shape and texture are used.</summary>
    private const float DetailDistance = 40;

    private static float NearBy => Gpu.HasCard ? 40 : 14;

    /// <summary>The materials for land far away and near, for buildings, and with holes. Buildings get less of the rock's texture, or their walls would look like marble.</summary>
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
        var variant = (distance < DetailDistance && !view.IsMirror ? m_piece.IsTown ? s_town : isPierced ? s_pierced : s_near : s_land).Use(view.ViewProjection, OwnValues);
        Gpu.SetUniform(variant.World, Transform.WorldMatrix);
        (isNear ? m_near : m_far)!.Draw();
    }
}
