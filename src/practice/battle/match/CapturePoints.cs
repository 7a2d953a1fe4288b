using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Match;

namespace Zorth.Practice;

/// <summary>Counts the points of the capture rings: a side alone in one gets them, more with more ships.</summary>
public sealed class CapturePoints(Match match) : Objective(match)
{
    private readonly float[] m_points = new float[3];
    private readonly bool[] m_capturing = new bool[3];

    /// <summary>True in point control, where points stay and all rings count; else there is one ring, and its points fall again.</summary>
    private bool IsPointControl => Match.Rules.retain_capture;

    /// <summary>The rings that count in this mode.</summary>
    public IEnumerable<MapArea> Rings => IsPointControl ? Match.Map.Rings : Match.Map.Rings.Take(1);

    private float PointsToWin => Match.Rules.CaptureThreshold();

    public override uint Winner => Array.FindIndex(m_points, points => points >= PointsToWin) is var team and > 0 ? (uint)team : 0;

    public override bool DecidesWinner => IsPointControl;

    public override bool IsContested => !IsPointControl && Enumerable.Range(1, 2).Any(team => m_capturing[team] && m_points[team] > 0);

    public override float Points(uint team) => m_points[team];

    public override uint Score(uint team) => ToPercent(m_points[team]);

    /// <summary>Turns points into the per cent that the battle's screen shows.</summary>
    public uint ToPercent(float points) => (uint)MathF.Ceiling((uint)points * 100 / PointsToWin);

    // A score sent once more isn't growing; if it does, the next second says so.
    public override IEnumerable<object> MakeStateMessages() => [MakeState(), MakeState()];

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
            m_points[owner] = MathF.Min(m_points[owner] + gain, PointsToWin);
            m_capturing[owner] = true;
            foreach (var fighter in Match.Fighters)
            {
                if (fighter.Team == owner && fighter.IsAfloat && IsIn(ring, fighter))
                    fighter.CapturePoints += gain / inside[owner];
            }
        }
        for (var team = 1; team < 3; team++)
        {
            if (!m_capturing[team] && !IsPointControl && !held)
                m_points[team] = MathF.Max(m_points[team] - 1, 0);
        }
        SendChanges(before.Item1, before.Item2);
    }

    private static bool IsIn(MapArea ring, Fighter fighter) =>
        (fighter.Ship!.State.Position.ToPlane() - new PlaneVector(ring.Place.X, ring.Place.Y)).magnitude <= ring.Radius;

    /// <summary>Sends the points if they have changed. A score sent once more means that capturing has stopped; a side left out has none.</summary>
    private void SendChanges(float[] points, bool[] capturing)
    {
        if (!points.AsSpan().SequenceEqual(m_points) || !capturing.AsSpan().SequenceEqual(m_capturing))
            Match.Send(MakeState());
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
