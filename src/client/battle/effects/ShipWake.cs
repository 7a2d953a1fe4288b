using System.Numerics;
using Zorth.Client.Battle.Sim;
using Zorth.Engine;

namespace Zorth.Client.Battle.SeaEffects;

/// <summary>
/// The foam behind a ship: a ribbon along its path whose points spread and fade by their own age. It is painted onto the
/// water's surface and follows the waves.
/// </summary>
[UpdateOrder(UpdateOrders.Trails)]
public sealed class ShipWake : Behaviour, ISeaMark
{
    private const int Segments = 30;
    private const float SegmentSpacing = 0.3f;
    private const float HalfWidth = 0.2f;
    private const float Old = 100;

    /// <summary>A point of the path, with the direction to the ribbon's edges.</summary>
    private record struct Pair(Vector2 At, Vector2 Side, float Age, float Strength);

    [Bound] private float m_fadeSpeed = 0.3f;
    [Bound] private float m_spreadMax = 1.9f;
    [Bound] private float m_spreadSpeed = 0.24f;

    /// <summary>The speed, in units a second, from which on the foam is fully white.</summary>
    [Bound] private float m_fullSpeed = 1.8f;

    /// <summary>The points from the oldest to the newest, which is at the ship.</summary>
    private readonly Pair[] m_pairs = new Pair[Segments + 1];
    private Vector2 m_lastBpos, m_last;
    private float m_speed;

    /// <summary>The number of the oldest segments that have faded completely.</summary>
    private int m_currentInvis = Segments;

    /// <summary>The ship that it follows; null to follow its own object.</summary>
    public Boat? Boat { get; set; }

    internal int VisibleSegments => Segments - m_currentInvis;

    /// <summary>The visibility of a point by its age; it has faded at 0.</summary>
    internal static float Fade(float fadespeed, float age) => 1 - fadespeed * age + 0.3f;

    protected override void OnEnable()
    {
        for (var i = 0; i <= Segments; i++)
            m_pairs[i].Age = Old;
        m_currentInvis = Segments;
        m_last = Place;
        SeaFoam.Add(this);
    }

    protected override void OnDisable() => SeaFoam.Remove(this);

    private Transform Ship => Boat?.Transform ?? Transform;

    private Vector2 Place => Flat(Ship.Position);

    private static Vector2 Flat(Vector3 v) => new(v.X, v.Z);

    protected override void OnLateUpdate()
    {
        if (Boat != null && !Boat.IsAlive())
            return;
        var (at, seconds) = (Place, GameTime.Delta);
        if (seconds > 0)
            m_speed += (Vector2.Distance(at, m_last) / seconds - m_speed) * (1 - MathF.Exp(-3 * seconds));
        m_last = at;
        ref var head = ref m_pairs[Segments];
        head = head with { At = at, Side = Flat(Ship.Right), Strength = Math.Clamp(m_speed / m_fullSpeed, 0, 1) };
        if (Vector2.Distance(at, m_lastBpos) > SegmentSpacing)
        {
            m_lastBpos = at;
            Array.Copy(m_pairs, 1, m_pairs, 0, Segments);
            head.Age = 0;
            m_currentInvis = Math.Max(m_currentInvis - 1, 0);
        }
        HideFaded();
        for (var i = m_currentInvis; i <= Segments; i++)
            m_pairs[i].Age += seconds;
        if (m_currentInvis == Segments && Boat is { Dead: true })
            Object.Active = false;
    }

    /// <summary>Counts the segments that have faded. The one before the first visible point is still drawn, since it fades along its length.</summary>
    private void HideFaded()
    {
        var first = m_currentInvis;
        while (first <= Segments && Fade(m_fadeSpeed, m_pairs[first].Age) <= 0)
            first++;
        m_currentInvis = first > Segments ? Segments : Math.Max(first - 1, 0);
    }

    /// <summary>The distance from the middle to an edge.</summary>
    private float HalfWidthAt(in Pair pair) => HalfWidth + m_spreadMax * Math.Clamp(m_spreadSpeed * pair.Age, 0, 1);

    public Rect SeaArea
    {
        get
        {
            if (m_currentInvis == Segments)
                return default;
            var (min, max) = (m_pairs[Segments].At, m_pairs[Segments].At);
            for (var i = m_currentInvis; i < Segments; i++)
            {
                var reach = new Vector2(HalfWidthAt(m_pairs[i]));
                (min, max) = (Vector2.Min(min, m_pairs[i].At - reach), Vector2.Max(max, m_pairs[i].At + reach));
            }
            return Rect.Between(min, max);
        }
    }

    void ISeaMark.PaintShadow(SeaFoam foam) { }

    void ISeaMark.PaintFoam(SeaFoam foam)
    {
        for (var i = m_currentInvis; i < Segments; i++)
        {
            ref readonly var a = ref m_pairs[i];
            ref readonly var b = ref m_pairs[i + 1];
            var (aside, bside) = (a.Side * HalfWidthAt(a), b.Side * HalfWidthAt(b));
            foam.DrawWake(b.At - bside, b.At + bside, FadedShare(b), b.Strength, a.At - aside, a.At + aside, FadedShare(a), a.Strength);
        }
    }

    /// <summary>How far a point has faded, from 0 to 1.</summary>
    private float FadedShare(in Pair pair) => Math.Clamp(m_fadeSpeed * pair.Age / 1.3f, 0, 1);
}
