using Zorth.Data;
using Zorth.Proto;
using Vector2 = System.Numerics.Vector2;

namespace Zorth.Practice;

/// <summary>The calm water of a free for all, which shrinks; the storm outside wears ships down.</summary>
public sealed class SafeCircle : Objective
{
    private readonly ArenaRules.SafeArea[] m_areas;
    private readonly float m_harm;
    private int m_index = -1;

    public SafeCircle(Match match) : base(match)
    {
        m_areas = [.. match.Rules.safe_area];
        m_harm = match.Tables.EffectsOf("").FirstOrDefault(effect => effect.Row.ProcAction == EffectsProcAction.Action.DANGER_ZONE).Detail?.Value ?? 0.04f;
        Centre = match.Map.Last.Length == 0 ? default : match.Map.Last[match.Random.Next(match.Map.Last.Length)];
        Radius = MathF.Max(match.Map.HalfWidth, match.Map.HalfHeight) + match.Map.Corner;
    }

    /// <summary>Drawn once, for all circles: clients let them shrink round it, so whoever lies safe stays so.</summary>
    public Vector2 Centre { get; }

    public float Radius { get; private set; }

    /// <summary>Where it is heading; bots keep within.</summary>
    public (Vector2 Centre, float Radius) Next => (Centre, m_index + 1 < m_areas.Length ? m_areas[m_index + 1].radius : Radius);

    public override void Start()
    {
        Tell(Radius, Match.Frame, false);
        if (m_areas.Length > 0)
            Announce(0);
    }

    public override IEnumerable<object> Describe()
    {
        yield return Make(Radius, Match.Frame, false);
        if (m_index + 1 < m_areas.Length)
            yield return Make(m_areas[m_index + 1].radius, StartOf(m_index + 1), true);
    }

    private void Announce(int index) => Tell(m_areas[index].radius, StartOf(index), true);

    private uint StartOf(int index) => (Match.BattleStart == 0 ? Match.Frame + 150 : Match.BattleStart) + m_areas[index].activation_time;

    private void Tell(float radius, uint frame, bool isNext) => Match.Tell(Make(radius, frame, isNext));

    private SafeArea Make(float radius, uint frame, bool isNext) =>
        new() { timestamp = frame, origin = new Proto.Vector2 { x = Centre.X, y = Centre.Y }, radius = radius, is_next = isNext };

    public override void Step()
    {
        if (m_index + 1 < m_areas.Length)
        {
            var next = m_index + 1;
            var at = Match.BattleStart + m_areas[next].activation_time;
            if (Match.Frame >= at)
            {
                m_index = next;
                Radius = m_areas[next].radius;
                // Told once more in this very frame, or the drawn circle grows back.
                Tell(Radius, Match.Frame, false);
                if (next + 1 < m_areas.Length)
                    Announce(next + 1);
            }
        }
        if (Match.Frame % Frames.PerSecond != 0)
            return;
        foreach (var fighter in Match.Fighters.Where(fighter => fighter.IsAfloat && !IsIn(fighter)).ToArray())
            Match.Damage(fighter, null, null, fighter.MaxHealth * m_harm / (1 - fighter.Defence / 100));
    }

    private bool IsIn(Fighter fighter) => (fighter.Ship!.State.Position.ToPlane() - new PlaneVector(Centre.X, Centre.Y)).magnitude <= Radius;
}
