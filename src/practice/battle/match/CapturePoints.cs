using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Match;

namespace Zorth.Practice;

/// <summary>Counts the points of the capture rings: each second a side that is alone in a ring gets some, and more with more ships.</summary>
public sealed class CapturePoints(Match match) : Objective(match)
{
    // By side; these are numbered from 1.
    private readonly float[] m_points = new float[3];
    private readonly bool[] m_capturing = new bool[3];

    /// <summary>True in point control, where all rings count and a side keeps its points. Else only one ring counts, and points fall again while nobody is in it.</summary>
    private bool IsPointControl => Match.Rules.retain_capture;

    /// <summary>The rings that count in this mode.</summary>
    public IEnumerable<MapArea> Rings => IsPointControl ? Match.Map.Rings : Match.Map.Rings.Take(1);

    private float PointsToWin => Match.Rules.CaptureThreshold();

    public override uint Winner => Array.FindIndex(m_points, points => points >= PointsToWin) is var team and > 0 ? (uint)team : 0;

    public override bool DecidesWinner => IsPointControl;

    public override bool IsContested => !IsPointControl && Enumerable.Range(1, 2).Any(team => m_capturing[team] && m_points[team] > 0);

    public override float Points(uint team) => m_points[team];

    public override uint Score(uint team) => ToPercent(m_points[team]);

    /// <summary>Turns points into the percentage of those needed to win, which the battle's screen shows.</summary>
    public uint ToPercent(float points) => (uint)MathF.Ceiling((uint)points * 100 / PointsToWin);

    // Sent twice, because clients take a score that hasn't changed as a sign that nobody is capturing. If somebody is, the next second's message shows it.
    public override IEnumerable<object> MakeStateMessages() => [MakeState(), MakeState()];

    public override void Step()
    {
        if (Match.Frame % Frames.PerSecond != 0)
            return;
        var (previousPoints, wereCapturing) = ((float[])m_points.Clone(), (bool[])m_capturing.Clone());
        Array.Clear(m_capturing);
        Span<int> inside = stackalloc int[3];
        var isContested = false;
        foreach (var ring in Rings)
        {
            inside.Clear();
            foreach (var fighter in Match.Fighters)
            {
                if (fighter.IsAfloat && IsIn(ring, fighter))
                    inside[(int)fighter.Team]++;
            }
            isContested |= inside[1] > 0 && inside[2] > 0;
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
            if (!m_capturing[team] && !IsPointControl && !isContested)
                m_points[team] = MathF.Max(m_points[team] - 1, 0);
        }
        SendChanges(previousPoints, wereCapturing);
    }

    private static bool IsIn(MapArea ring, Fighter fighter) =>
        (fighter.Ship!.State.Position.ToPlane() - new PlaneVector(ring.Place.X, ring.Place.Y)).magnitude <= ring.Radius;

    /// <summary>Sends the points if they, or the sides that are capturing, have changed. An unchanged score tells clients that capturing has stopped.</summary>
    private void SendChanges(float[] previousPoints, bool[] wereCapturing)
    {
        if (!previousPoints.AsSpan().SequenceEqual(m_points) || !wereCapturing.AsSpan().SequenceEqual(m_capturing))
            Match.Send(MakeState());
    }

    /// <summary>Makes the message with the sides' points; one that has none is left out.</summary>
    public CaptureState MakeState()
    {
        var message = new CaptureState();
        // The client's ring shows the side that comes last.
        foreach (var team in Match.Teams().OrderBy(team => m_capturing[team]).ThenBy(team => m_points[team]))
        {
            if (m_points[team] > 0)
                message.scores.Add(new CaptureScore { team_index = team, score = (uint)m_points[team] });
        }
        return message;
    }
}
