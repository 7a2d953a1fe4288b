using Zorth.Data;
using Zorth.Proto;
using Vector2 = System.Numerics.Vector2;

namespace Zorth.Practice;

/// <summary>The calm water of a free for all, which shrinks; the storm outside wears ships down.</summary>
public sealed class SafeCircle : Objective
{

    private readonly ArenaRules.SafeArea[] m_areas;
    private readonly Vector2 m_last;
    private readonly float m_harm;
    private int m_index = -1;

    public SafeCircle(Match match) : base(match)
    {
        m_areas = [.. match.Rules.safe_area];
        m_last = match.Map.Last.Length == 0 ? default : match.Map.Last[match.Dice.Next(match.Map.Last.Length)];
        m_harm = match.Tables.EffectsOf("").FirstOrDefault(effect => effect.Row.ProcAction == EffectsProcAction.Action.DANGER_ZONE).Detail?.Value ?? 0.04f;
        (Centre, Radius) = (default, MathF.Max(match.Map.HalfWidth, match.Map.HalfHeight) + match.Map.Corner);
    }

    public Vector2 Centre { get; private set; }

    public float Radius { get; private set; }

    /// <summary>Where it is heading; bots keep within.</summary>
    public (Vector2 Centre, float Radius) Next => m_index + 1 < m_areas.Length ? (CentreOf(m_index + 1), m_areas[m_index + 1].radius) : (Centre, Radius);

    /// <summary>Each circle lies within the one before, the last one where the lot has put it.</summary>
    private Vector2 CentreOf(int index) => m_last * ((index + 1f) / m_areas.Length);

    public override void Start()
    {
        Tell(Centre, Radius, Match.Frame, false);
        if (m_areas.Length > 0)
            Announce(0);
    }

    public override IEnumerable<object> Describe()
    {
        yield return Make(Centre, Radius, Match.Frame, false);
        if (m_index + 1 < m_areas.Length)
            yield return Make(CentreOf(m_index + 1), m_areas[m_index + 1].radius, StartOf(m_index + 1), true);
    }

    private void Announce(int index) => Tell(CentreOf(index), m_areas[index].radius, StartOf(index), true);

    private uint StartOf(int index) => (Match.BattleStart == 0 ? Match.Frame + 150 : Match.BattleStart) + m_areas[index].activation_time;

    private void Tell(Vector2 centre, float radius, uint frame, bool isNext) => Match.Tell(Make(centre, radius, frame, isNext));

    private static SafeArea Make(Vector2 centre, float radius, uint frame, bool isNext) =>
        new() { timestamp = frame, origin = new Proto.Vector2 { x = centre.X, y = centre.Y }, radius = radius, is_next = isNext };

    public override void Step()
    {
        if (m_index + 1 < m_areas.Length)
        {
            var next = m_index + 1;
            var at = Match.BattleStart + m_areas[next].activation_time;
            if (Match.Frame >= at)
            {
                m_index = next;
                (Centre, Radius) = (CentreOf(next), m_areas[next].radius);
                // Told once more in this very frame, or the drawn circle grows back.
                Tell(Centre, Radius, Match.Frame, false);
                if (next + 1 < m_areas.Length)
                    Announce(next + 1);
            }
        }
        if (Match.Frame % 30 != 0)
            return;
        foreach (var fighter in Match.Fighters.Where(fighter => fighter.IsAfloat && !IsIn(fighter)).ToArray())
            Match.Damage(fighter, null, null, fighter.MaxHealth * m_harm / (1 - fighter.Defence / 100));
    }

    private bool IsIn(Fighter fighter) => (fighter.Ship!.State.Position.ToPlane() - new PlaneVector(Centre.X, Centre.Y)).magnitude <= Radius;
}
