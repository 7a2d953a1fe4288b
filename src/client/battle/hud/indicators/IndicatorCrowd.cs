using System.Numerics;
using Zorth.Engine;

namespace Zorth.Client.Battle.Hud;

/// <summary>
/// Keeps the indicators of ships that are close together from overlapping. Those of the target and the nearest ships keep their positions, the others move up.
/// If there is no room, only the health is shown.
/// </summary>
[UpdateOrder(UpdateOrders.SignCrowd)]
public sealed class IndicatorCrowd : Behaviour
{
    private const float MaxLift = 190, Gap = 4, GlideSeconds = 0.12f;

    /// <summary>Two ships change their order only if one's distance is below this share of the other's, so that their indicators don't swap all the time.</summary>
    private const float ReorderFactor = 0.85f;

    private readonly List<PlayerIndicator> m_signs = [];
    private readonly List<Rect> m_taken = [];
    private int m_nextToCheck;

    internal void Add(PlayerIndicator sign) => m_signs.Add(sign);

    internal void Remove(PlayerIndicator sign) => m_signs.Remove(sign);

    /// <summary>Keeps an area free of indicators in this frame.</summary>
    internal void Reserve(Rect area) => m_taken.Add(area);

    protected override void OnLateUpdate()
    {
        Sort();
        // Only one ship per frame is checked, since the raycast is expensive.
        if (m_signs.Count > 0 && m_signs[m_nextToCheck++ % m_signs.Count] is { IsOverShip: true } next)
            next.CheckVisibility();
        var top = (PlayerIndicators.Instance?.Top ?? 0) + 1;
        foreach (var sign in m_signs)
        {
            if (!sign.IsOverShip)
                continue;
            var area = sign.Area;
            var held = sign.DelayLowering(FindRoom(area, m_taken));
            var lift = held + FindRoom(new Rect(area.Min + new Vector2(0, held), area.Size), m_taken);
            var fits = lift <= MaxLift && area.Max.Y + lift <= top;
            sign.MoveUp(fits ? lift : 0, fits, GlideSeconds);
            if (fits)
                m_taken.Add(new Rect(area.Min + new Vector2(0, lift), area.Size));
        }
        m_taken.Clear();
    }

    private void Sort()
    {
        for (var i = 1; i < m_signs.Count; i++)
        {
            for (var k = i; k > 0 && ComesBefore(m_signs[k], m_signs[k - 1]); k--)
                (m_signs[k], m_signs[k - 1]) = (m_signs[k - 1], m_signs[k]);
        }
    }

    private static bool ComesBefore(PlayerIndicator sign, PlayerIndicator other) =>
        sign.IsTarget != other.IsTarget ? sign.IsTarget : sign.Distance < other.Distance * ReorderFactor;

    /// <summary>How far an area must move up so that it overlaps none of those that are taken.</summary>
    public static float FindRoom(Rect area, IReadOnlyList<Rect> taken)
    {
        var lift = 0f;
        for (var i = 0; i < taken.Count; i++)
        {
            if (!taken[i].Overlaps(new Rect(area.Min + new Vector2(0, lift), area.Size)))
                continue;
            lift = taken[i].Max.Y + Gap - area.Min.Y;
            // Starts again, since the area may now overlap one that was checked before.
            i = -1;
        }
        return lift;
    }
}
