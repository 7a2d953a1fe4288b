/*
 * Builds a curved shield mesh from the angles and radius in the rule tables and shares it between
 * the renderers, the particle source and the collider. OnStart does this once, and stops with a
 * warning if the skill has no row. OnUpdate then levels the parent object each frame, the same one
 * that OnStart moved forward by the skill's offset.
 */
using System.Numerics;
using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Battle.Combat;

/// <summary>A shield in the form of a section of a sphere in front of its ship. It stays level while the ship rolls.</summary>
public sealed class SectorShield : Behaviour
{
    private const float ToRadians = MathF.PI / 180;

    [Bound] private string m_skillName = "AIR_SHIELD";
    [Bound] private MeshCollider? m_airShieldCollider;
    [Bound] private Particles? m_emittingFxPSR;
    [Bound] private float m_verticalSpreadAngle = 60;
    [Bound] private float m_horizontalSpreadAngle = 60;
    [Bound] private List<MeshRenderer> m_meshesToBend = [];
    [Bound] private float m_gfxPadding = 1.05f;
    [Bound] private int m_horSegmentCount = 10;
    [Bound] private int m_verSegmentCount = 10;

    protected override void OnStart()
    {
        if (SkillRow.Get(m_skillName) is not { } skill)
        {
            Log.Warning(m_skillName + " skill row not found for sector shield!");
            return;
        }
        // The bound angles are only fallbacks for values that the skill's row leaves out.
        m_verticalSpreadAngle = skill.VerticalSpread ?? m_verticalSpreadAngle;
        m_horizontalSpreadAngle = skill.AimingSpread ?? m_horizontalSpreadAngle;
        var radius = ProjectileRow.Get(m_skillName).Radius ?? 1;
        if (skill.DistanceOffset is { } offset && Transform.Parent is { } parent)
            parent.LocalPosition = Vector3.UnitZ * offset;
        foreach (var part in m_meshesToBend)
        {
            // The padding widens the angles, not the radius: 60 degrees become 63. The collider
            // gets this padded mesh too.
            var mesh = CreateMesh(m_horizontalSpreadAngle * ToRadians * m_gfxPadding, m_verticalSpreadAngle * ToRadians * m_gfxPadding, radius, m_horSegmentCount, m_verSegmentCount);
            part.Mesh = mesh;
            m_emittingFxPSR?.Source = mesh;
            m_airShieldCollider?.Mesh = mesh;
        }
    }

    /// <summary>Creates the mesh of a section of a sphere round +z.</summary>
    /// <param name="across">The horizontal angle in radians.</param>
    /// <param name="high">The vertical angle in radians.</param>
    internal static Mesh CreateMesh(float across, float high, float radius, int columns, int rows)
    {
        // A grid of 10 by 10 segments needs 11 by 11 corners. Both counts must be at least 1,
        // because the angles and uv are divided by them.
        var corners = new Vector3[(columns + 1) * (rows + 1)];
        var uv = new Vector2[corners.Length];
        for (var j = 0; j <= rows; j++)
        {
            for (var c = 0; c <= columns; c++)
            {
                // Centres the range on 90 degrees, where the sine puts the corner on +z: an angle
                // of 60 degrees runs from 60 to 120.
                var (sinH, cosH) = MathF.SinCos(across * c / columns + (MathF.PI - across) / 2);
                // Measured from +y downwards, so row 0 is the top edge.
                var (sinW, cosW) = MathF.SinCos(high * j / rows + (MathF.PI - high) / 2);
                var i = c + j * (columns + 1);
                corners[i] = radius * new Vector3(sinW * cosH, cosW, sinW * sinH);
                uv[i] = new Vector2(c / (float)columns, j / (float)rows);
            }
        }
        var triangles = new List<int>();
        for (var j = 0; j < rows; j++)
        {
            for (var b = 0; b < columns; b++)
            {
                var a = b + j * (columns + 1);
                var below = a + columns + 1;
                // Two triangles for each cell, both wound the same way, so that the normals
                // calculated from them agree.
                triangles.AddRange([a, a + 1, below, below, a + 1, below + 1]);
            }
        }
        var mesh = new Mesh { Positions = corners, Uv = uv, Triangles = [.. triangles] };
        mesh.RecalculateNormals();
        return mesh;
    }

    protected override void OnUpdate()
    {
        // Keeps the heading and clears pitch and roll. This has to be repeated because the ship
        // goes on rocking.
        if (Transform.Parent is { } parent)
            parent.WorldAngles = new Vector3(0, parent.WorldAngles.Y, 0);
    }
}
