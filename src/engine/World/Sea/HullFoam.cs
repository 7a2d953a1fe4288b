/*
 * Registers with SeaFoam while enabled, which calls back to paint the shadow and then the foam.
 * Each late update refreshes the waterlines and a smoothed speed, and the speed sets how wide the
 * foam is.
 */
using System.Numerics;

namespace Zorth.Engine;

/// <summary>Draws foam around a ship's hull and its shadow on the water.</summary>
public sealed class HullFoam : Behaviour, ISeaMark
{
    private readonly List<ModelRenderer> m_parts = [];
    private ModelRenderer? m_model;
    private Vector2[][] m_feet = [];
    private Vector2[] m_outline = [];
    private ModelMesh? m_measured;
    private float m_length = 1.7f, m_speed;
    private Vector2 m_last;

    protected internal override void OnEnable()
    {
        m_speed = 0;
        m_last = Flat(Transform.Position);
        SeaFoam.Add(this);
    }

    protected internal override void OnDisable() => SeaFoam.Remove(this);

    private static Vector2 Flat(Vector3 v) => new(v.X, v.Z);

    /// <summary>
    /// Runs each frame but copies data only when the coarse mesh is a different one, so a model
    /// that gets its mesh late is still picked up.
    /// </summary>
    private void Measure()
    {
        m_model ??= Get<ModelRenderer>() ?? GetInChildren<ModelRenderer>();
        if (m_model?.Coarse is not { } mesh || mesh == m_measured)
            return;
        m_measured = mesh;
        m_length = mesh.Max.Z - mesh.Min.Z;
        m_feet = mesh.Waterlines;
    }

    protected internal override void OnLateUpdate()
    {
        Measure();
        var at = Flat(Transform.Position);
        var seconds = GameTime.Delta;
        // Without elapsed time the division below would fail; m_last stays, so the movement counts
        // in the next frame.
        if (seconds <= 0)
            return;
        var moved = Vector2.Distance(at, m_last) / seconds;
        m_last = at;
        // Exponential smoothing keeps the response independent of the frame rate: a step of 1/60 s
        // closes about 5% of the gap.
        m_speed += (moved - m_speed) * (1 - MathF.Exp(-3 * seconds));
    }

    /// <summary>
    /// Reaches a full ship's length each way from the centre, which leaves room for turning and for
    /// the foam's extra width.
    /// </summary>
    public Rect SeaArea => new(Flat(Transform.Position) - new Vector2(m_length), new Vector2(2 * m_length));

    void ISeaMark.PaintShadow(SeaFoam foam)
    {
        // Shadows are left out beyond 12 units from the eye.
        if (m_model?.Shape is not { } mesh || Vector2.Distance(foam.Eye, m_last) > 12)
            return;
        foam.DrawShadow(mesh, m_model.Transform.WorldMatrix, Transform.Position.Y, 0.9f);
        m_parts.Clear();
        m_model.Object.CollectInChildren(m_parts);
        foreach (var part in m_parts)
        {
            // The list can include the main model, whose shadow is already drawn.
            if (part != m_model && part.Shape is { } other)
                foam.DrawShadow(other, part.Transform.WorldMatrix, Transform.Position.Y, 0.9f);
        }
    }

    void ISeaMark.PaintFoam(SeaFoam foam)
    {
        var world = (m_model?.Transform ?? Transform).WorldMatrix;
        foreach (var foot in m_feet)
        {
            // The buffer only grows and is reused, so just its first foot.Length entries are valid
            // for this outline.
            if (m_outline.Length < foot.Length)
                m_outline = new Vector2[foot.Length];
            var middle = Vector2.Zero;
            foreach (var point in foot)
                middle += point / foot.Length;
            // The foam is a little wider than the hull; the faster the ship, the wider.
            var wider = 0.05f + 0.07f * Math.Clamp(m_speed / 1.5f, 0, 1);
            for (var i = 0; i < foot.Length; i++)
            {
                // Pushes the point away from the middle in the model's own space, before the world
                // matrix: by 0.05 at rest, 0.085 at speed 0.75 and at most 0.12.
                var edge = foot[i] + Vector2.Normalize(foot[i] - middle) * wider;
                m_outline[i] = Flat(Vector3.Transform(new Vector3(edge.X, 0, edge.Y), world));
            }
            middle = Flat(Vector3.Transform(new Vector3(middle.X, 0, middle.Y), world));
            foam.DrawShape(middle, m_outline.AsSpan(0, foot.Length), 0.9f);
        }
    }
}
