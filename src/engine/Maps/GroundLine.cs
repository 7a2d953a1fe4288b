using System.Numerics;

namespace Zorth.Engine;

/// <summary>A closed anticlockwise line on the ground, with the direction inwards at each point.</summary>
internal sealed class GroundLine
{
    public Vector2[] Points { get; }
    public Vector2[] Inwards { get; }
    public float Length { get; }

    public GroundLine(Vector2[] points)
    {
        Points = points;
        Inwards = new Vector2[points.Length];
        for (var i = 0; i < points.Length; i++)
        {
            var along = points[(i + 1) % points.Length] - points[(i + points.Length - 1) % points.Length];
            Inwards[i] = along == default ? default : Vector2.Normalize(new(-along.Y, along.X));
            Length += Vector2.Distance(points[i], points[(i + 1) % points.Length]);
        }
    }

    /// <summary>Makes a line with about equal distances between its points. Corners move by no more than half a step.</summary>
    public GroundLine Resample(float step)
    {
        var count = Math.Max(6, (int)MathF.Round(Length / step));
        return new([.. Enumerable.Range(0, count).Select(i => At(Length * i / count).Place)]);
    }

    public (Vector2 Place, Vector2 Inwards) At(float way)
    {
        way = (way % Length + Length) % Length;
        for (var i = 0; i < Points.Length; i++)
        {
            var next = (i + 1) % Points.Length;
            var piece = Vector2.Distance(Points[i], Points[next]);
            if (way <= piece && piece > 0)
            {
                var inwards = Vector2.Lerp(Inwards[i], Inwards[next], way / piece);
                return (Vector2.Lerp(Points[i], Points[next], way / piece), inwards == default ? Inwards[i] : Vector2.Normalize(inwards));
            }
            way -= piece;
        }
        return (Points[0], Inwards[0]);
    }

    /// <summary>A point of the line moved inwards, less far where the land is too narrow; a negative distance moves it outwards.</summary>
    public Vector2 MoveInwards(int i, float distance)
    {
        if (distance <= 0)
            return Points[i] + Inwards[i] * distance;
        for (var part = distance; part > 0.02f; part *= 0.7f)
        {
            var place = Points[i] + Inwards[i] * part;
            if (Outlines.Contains(Points, place) && FromLine(place) > 0.6f * part)
                return place;
        }
        return Points[i];
    }

    private float FromLine(Vector2 place)
    {
        var nearest = float.MaxValue;
        for (var i = 0; i < Points.Length; i++)
            nearest = MathF.Min(nearest, Outlines.Distance(place, Points[i], Points[(i + 1) % Points.Length]));
        return nearest;
    }
}
