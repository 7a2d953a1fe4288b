using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Match;

namespace Zorth.Practice;

/// <summary>The rings: a side alone in one gets points, more with more ships.</summary>
public sealed class CapturePoints(Match match) : Objective(match)
{
    private readonly float[] m_points = new float[3];
    private readonly bool[] m_capturing = new bool[3];

    /// <summary>Point control: points stay, and all rings count.</summary>
    private bool IsTheMode => Match.Rules.retain_capture;

    public IEnumerable<MapArea> Rings => IsTheMode ? Match.Map.Rings : Match.Map.Rings.Take(1);

    private float Needed => Match.Rules.CaptureThreshold();

    public override uint Winner => Array.FindIndex(m_points, points => points >= Needed) is var team and > 0 ? (uint)team : 0;

    public override bool Decides => IsTheMode;

    public override bool IsContested => !IsTheMode && Enumerable.Range(1, 2).Any(team => m_capturing[team] && m_points[team] > 0);

    public override float Points(uint team) => m_points[team];

    public override uint Score(uint team) => Share(m_points[team]);

    /// <summary>Points in the per cents that the battle's screen shows.</summary>
    public uint Share(float points) => (uint)MathF.Ceiling((uint)points * 100 / Needed);

    // A score told once more isn't growing; if it does, the next second says so.
    public override IEnumerable<object> Describe() => [MakeState(), MakeState()];

    public override void Step()
    {
        if (Match.Frame % Frames.PerSecond != 0)
            return;
        var before = ((float[])m_points.Clone(), (bool[])m_capturing.Clone());
        Array.Clear(m_capturing);
        Span<int> inside = stackalloc int[3];
        var held = false;
        foreach (var ring in Rings)
        {
            inside.Clear();
            foreach (var fighter in Match.Fighters)
            {
                if (fighter.IsAfloat && IsIn(ring, fighter))
                    inside[(int)fighter.Team]++;
            }
            held |= inside[1] > 0 && inside[2] > 0;
            if (inside[1] > 0 == inside[2] > 0)
                continue;
            var owner = inside[1] > 0 ? 1 : 2;
            var ships = Math.Min(inside[owner], 3);
            var gain = 0.5f + 0.5f * ships;
            m_points[owner] = MathF.Min(m_points[owner] + gain, Needed);
            m_capturing[owner] = true;
            foreach (var fighter in Match.Fighters)
            {
                if (fighter.Team == owner && fighter.IsAfloat && IsIn(ring, fighter))
                    fighter.CapturePoints += gain / inside[owner];
            }
        }
        for (var team = 1; team < 3; team++)
        {
            if (!m_capturing[team] && !IsTheMode && !held)
                m_points[team] = MathF.Max(m_points[team] - 1, 0);
        }
        TellState(before.Item1, before.Item2);
    }

    private static bool IsIn(MapArea ring, Fighter fighter) =>
        (fighter.Ship!.State.Position.ToPlane() - new PlaneVector(ring.Place.X, ring.Place.Y)).magnitude <= ring.Radius;

    /// <summary>A score told once more means that capturing has stopped; a side left out has none.</summary>
    private void TellState(float[] points, bool[] capturing)
    {
        if (!points.AsSpan().SequenceEqual(m_points) || !capturing.AsSpan().SequenceEqual(m_capturing))
            Match.Tell(MakeState());
    }

    public CaptureState MakeState()
    {
        var message = new CaptureState();
        // The last one is what the client's ring shows.
        foreach (var team in Match.Teams().OrderBy(team => m_capturing[team]).ThenBy(team => m_points[team]))
        {
            if (m_points[team] > 0)
                message.scores.Add(new CaptureScore { team_index = team, score = (uint)m_points[team] });
        }
        return message;
    }
}
