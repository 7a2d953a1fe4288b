using System.Numerics;
using Zorth.Engine;

namespace Zorth.Client.Battle.Hud;

/// <summary>
/// Keeps the signs of ships that lie close together legible: the target's and the nearest keep their places, the others rise above them, and who
/// finds no room shows its health alone.
/// </summary>
[UpdateOrder(UpdateOrders.SignCrowd)]
public sealed class IndicatorCrowd : Behaviour
{
    private const float MostLift = 190, Gap = 4, GlideSeconds = 0.12f;

    /// <summary>Two ships change their order only once one is that much nearer, or their signs would swap for ever.</summary>
    private const float Nearer = 0.85f;

    private readonly List<PlayerIndicator> m_signs = [];
    private readonly List<Rect> m_taken = [];
    private int m_looked;

    internal void Add(PlayerIndicator sign) => m_signs.Add(sign);

    internal void Remove(PlayerIndicator sign) => m_signs.Remove(sign);

    /// <summary>Keeps a place free in this frame.</summary>
    internal void Reserve(Rect area) => m_taken.Add(area);

    protected override void OnLateUpdate()
    {
        Sort();
        // One a frame is soon enough, and a ray through the land costs.
        if (m_signs.Count > 0 && m_signs[m_looked++ % m_signs.Count] is { IsOverShip: true } next)
            next.LookFromCamera();
        var top = (PlayerIndicators.Instance?.Top ?? 0) + 1;
        foreach (var sign in m_signs)
        {
            if (!sign.IsOverShip)
                continue;
            var area = sign.Area;
            var held = sign.Hold(FindRoom(area, m_taken));
            var lift = held + FindRoom(new Rect(area.Min + new Vector2(0, held), area.Size), m_taken);
            var fits = lift <= MostLift && area.Max.Y + lift <= top;
            sign.Lift(fits ? lift : 0, fits, GlideSeconds);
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
        sign.IsTarget != other.IsTarget ? sign.IsTarget : sign.Distance < other.Distance * Nearer;

    /// <summary>How far up a sign must go to cover none of those that have their places.</summary>
    public static float FindRoom(Rect area, IReadOnlyList<Rect> taken)
    {
        var lift = 0f;
        for (var i = 0; i < taken.Count; i++)
        {
            if (!taken[i].Overlaps(new Rect(area.Min + new Vector2(0, lift), area.Size)))
                continue;
            lift = taken[i].Max.Y + Gap - area.Min.Y;
            // Higher up it may meet one that it had passed.
            i = -1;
        }
        return lift;
    }
}
