/*
 * Follows a ship over the water and paints its traces. OnLateUpdate measures the model, smooths
 * the speed and records a path of places, each with the ship's sideways direction and the time.
 * While enabled, the ship is listed in SeaFoam.Marks, and the members of ISeaMark turn that state
 * into an area, shadows and foam. They rely on the latest OnLateUpdate: before a model has been
 * measured there are no hull outlines, and the beam and length keep their default values.
 */
using System.Numerics;

namespace Zorth.Engine;

/// <summary>What a ship does to the water: foam along its hull, its shadow, and the wake along the way it sailed.</summary>
public sealed class Wake : Behaviour, ISeaMark
{
    private const int Pieces = 10;

    [Bound] private float m_strength = 1;
    /// <summary>
    /// Ordered from the oldest point to the newest; the trimming and PaintWay depend on that.
    /// </summary>
    private readonly List<(Vector2 At, Vector2 Side, double Time)> m_path = [];
    private readonly List<ModelRenderer> m_parts = [];
    private ModelRenderer? m_model;
    private Vector2[][] m_feet = [];
    private Vector2[] m_outline = [];
    private ModelMesh? m_measured;
    private float m_beam = 0.7f, m_length = 1.7f, m_speed;
    private Vector2 m_last;

    public float Strength { get => m_strength; set => m_strength = value; }

    /// <summary>Units a second, smoothed.</summary>
    public float Speed => m_speed;

    /// <summary>
    /// How long a point of the path lasts. A faster ship has a shorter memory: 10.6 seconds at
    /// rest, 4.6 at speed 2.
    /// </summary>
    private float Seconds => 1.6f + 9 / (m_speed + 1);

    protected internal override void OnEnable()
    {
        m_path.Clear();
        m_speed = 0;
        // Starts from the present place, so that a move made while disabled doesn't count as
        // speed.
        m_last = Flat(Transform.Position);
        SeaFoam.Marks.Add(this);
    }

    protected internal override void OnDisable() => SeaFoam.Marks.Remove(this);

    private static Vector2 Flat(Vector3 v) => new(v.X, v.Z);

    private void Measure()
    {
        m_model ??= Get<ModelRenderer>() ?? GetInChildren<ModelRenderer>();
        // The mesh may not be there yet, so this is tried again at each update. Once measured, the
        // work is repeated only for a different mesh.
        if (m_model?.Coarse is not { } mesh || mesh == m_measured)
            return;
        m_measured = mesh;
        m_beam = mesh.Max.X - mesh.Min.X;
        m_length = mesh.Max.Z - mesh.Min.Z;
        m_feet = mesh.Feet;
    }

    protected internal override void OnLateUpdate()
    {
        Measure();
        var at = Flat(Transform.Position);
        var seconds = GameTime.Delta;
        // Without this, a paused game would divide by zero below.
        if (seconds <= 0)
            return;
        var moved = Vector2.Distance(at, m_last) / seconds;
        m_last = at;
        // A jump to another place leaves no wake.
        if (moved > 60)
        {
            m_path.Clear();
            moved = 0;
        }
        // The exponential makes the smoothing independent of the frame rate: one step of 0.1
        // seconds closes 26% of the gap, and so do two of 0.05.
        m_speed += (moved - m_speed) * (1 - MathF.Exp(-3 * seconds));
        var now = GameTime.Time;
        while (m_path.Count > 0 && now - m_path[0].Time > Seconds)
            m_path.RemoveAt(0);
        // A ship at rest adds no points until its last one has expired.
        if (m_path.Count == 0 || Vector2.Distance(m_path[^1].At, at) > 0.25f)
            m_path.Add((at, Flat(Transform.Right), now));
    }

    public Rect SeaArea
    {
        get
        {
            var at = Flat(Transform.Position);
            var (min, max) = (at, at);
            foreach (var (point, _, _) in m_path)
                (min, max) = (Vector2.Min(min, point), Vector2.Max(max, point));
            var way = m_path.Count > 0 ? Vector2.Distance(m_path[0].At, at) : 0;
            // The margin covers the hull or half the width of the wake at its far end. Its 0.25 is
            // slightly more than the 0.23 by which PaintWay widens the wake.
            var reach = new Vector2(MathF.Max(m_length, 0.62f * m_beam + 0.25f * way));
            return Rect.Between(min - reach, max + reach);
        }
    }

    void ISeaMark.PaintShadow(SeaFoam foam)
    {
        if (m_model?.CoarseMesh is not { } mesh || Vector2.Distance(foam.Eye, m_last) > 12)
            return;
        foam.Shadow(mesh, m_model.Transform.WorldMatrix, Transform.Position.Y, 0.9f);
        m_parts.Clear();
        m_model.Object.CollectInChildren(m_parts);
        foreach (var part in m_parts)
        {
            // The main model has already cast its shadow above and would otherwise be counted
            // twice.
            if (part != m_model && part.CoarseMesh is { } other)
                foam.Shadow(other, part.Transform.WorldMatrix, Transform.Position.Y, 0.9f);
        }
    }

    void ISeaMark.PaintFoam(SeaFoam foam)
    {
        var world = (m_model?.Transform ?? Transform).WorldMatrix;
        PaintWay(foam);
        foreach (var foot in m_feet)
        {
            // The buffer is shared by all outlines and only grows, so just the first foot.Length
            // entries are valid.
            if (m_outline.Length < foot.Length)
                m_outline = new Vector2[foot.Length];
            var middle = Vector2.Zero;
            foreach (var point in foot)
                middle += point / foot.Length;
            // A little wider all round than the hull, and more so the faster it sails.
            var wider = 0.05f + 0.07f * Math.Clamp(m_speed / 1.5f, 0, 1);
            for (var i = 0; i < foot.Length; i++)
            {
                // Moves each point away from the middle, by 0.05 at rest and up to 0.12 from speed
                // 1.5. This happens in the model's coordinates, before the world matrix.
                var edge = foot[i] + Vector2.Normalize(foot[i] - middle) * wider;
                m_outline[i] = Flat(Vector3.Transform(new Vector3(edge.X, 0, edge.Y), world));
            }
            middle = Flat(Vector3.Transform(new Vector3(middle.X, 0, middle.Y), world));
            foam.Shape(middle, m_outline.AsSpan(0, foot.Length), 0.9f * m_strength);
        }
    }

    private void PaintWay(SeaFoam foam)
    {
        if (m_path.Count < 3 || m_speed < 0.15f)
            return;
        var strength = Math.Clamp(m_speed / 2.2f, 0, 1) * m_strength;
        var now = GameTime.Time;
        // From the bow backwards: the wake begins beside the hull.
        var bow = Flat(Transform.Position + Transform.Forward * (m_length * 0.36f));
        var (lastAt, lastSide, lastAge) = (bow, Flat(Transform.Right), 0f);
        var (way, before) = (0f, bow);
        for (var piece = 1; piece <= Pieces; piece++)
        {
            // Spreads the pieces evenly over the path, from new to old. With 21 points, piece 1
            // takes index 18 and piece 10 takes index 0, so the oldest point is always reached.
            var index = m_path.Count - 1 - (m_path.Count - 1) * piece / Pieces;
            var (at, side, time) = m_path[index];
            if (piece == 1)
                at = Vector2.Lerp(Flat(Transform.Position), at, 0.3f);
            var age = Math.Clamp((float)(now - time) / Seconds, 0, 1);
            // The far end gets the full age even if its point hasn't expired, as on a path that
            // has only just begun.
            if (piece == Pieces)
                age = 1;
            age = MathF.Max(age, lastAge);
            way += Vector2.Distance(at, before);
            // Repeats the half width at which the previous piece ended, so that the pieces join
            // without a step. Only the start at the bow is narrowed, to 35%.
            var lastHalf = 0.62f * m_beam + 0.23f * (way - Vector2.Distance(at, before));
            var half = 0.62f * m_beam + 0.23f * way;
            if (piece == 1)
                lastHalf *= 0.35f;
            foam.Wake(lastAt - lastSide * lastHalf, lastAt + lastSide * lastHalf, lastAge, at - side * half, at + side * half, age, strength);
            (lastAt, lastSide, lastAge, before) = (at, side, age, at);
        }
    }
}
