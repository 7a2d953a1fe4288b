/*
 * Draws one flat square through a FlatMesh. OnUpdate picks the texture and a random turn, and
 * OnLateUpdate then writes the corners in world space, which is how the turn, movement and scale
 * of the object reach the mesh.
 */
using System.Numerics;
using Zorth.Engine;

namespace Zorth.Client.Battle.SeaEffects;

/// <summary>Shows a flickering shield round its object: a sequence of textures, each turned by a random angle.</summary>
[UpdateOrder(UpdateOrders.Trails)]
public sealed class ShieldAnimation : Behaviour
{
    /// <summary>
    /// The order matters: WriteRibbonTriangles takes the corners as two pairs, one for each end of
    /// a ribbon.
    /// </summary>
    private static readonly Vector2[] s_corners = [new(-1, -1), new(1, -1), new(-1, 1), new(1, 1)];

    [Bound] private List<Texture> m_textures = [];

    /// <summary>Seconds for which each texture is shown.</summary>
    [Bound] private float m_speed = 0.1f;
    [Bound] private float m_radius = 1;
    private FlatMesh m_mesh = null!;
    private float m_time;

    internal int Frame { get; private set; }

    protected override void OnCreate()
    {
        m_mesh = new FlatMesh(Object, m_textures.FirstOrDefault());
        m_mesh.Reserve(4, 6);
        // Maps corners from -1 to 1 onto texture coordinates from 0 to 1. These stay fixed, so
        // later only positions are uploaded.
        for (var i = 0; i < 4; i++)
            (m_mesh.Uv[i], m_mesh.Colours[i]) = ((s_corners[i] + Vector2.One) / 2, Colour.White.Premultiplied);
        m_mesh.Upload(m_mesh.WriteRibbonTriangles(2));
    }

    protected override void OnDestroy() => m_mesh.Dispose();

    protected override void OnUpdate()
    {
        m_time += GameTime.Delta;
        if (m_time < m_speed || m_textures.Count == 0)
            return;
        // Subtracting instead of resetting keeps the surplus: with 0.1 seconds a texture, 0.13
        // leaves 0.03 for the next one.
        m_time -= m_speed;
        Frame = (Frame + 1) % m_textures.Count;
        m_mesh.Texture = m_textures[Frame];
        Transform.LocalRotation = Quaternion.CreateFromAxisAngle(Vector3.UnitY, Chance.Dice.NextSingle() * MathF.Tau);
    }

    protected override void OnLateUpdate()
    {
        for (var i = 0; i < 4; i++)
            m_mesh.Positions[i] = Transform.ToWorld(new Vector3(s_corners[i].X, 0, s_corners[i].Y) * m_radius);
        m_mesh.UploadPositions();
    }
}
