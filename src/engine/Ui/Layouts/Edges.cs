using System.Globalization;

namespace Zorth.Engine;

/// <summary>Four distances from the edges of a rectangle. Written as one number for all, two for horizontal and vertical, or four: left, right, top, bottom.</summary>
public readonly record struct Edges(float Left, float Right, float Top, float Bottom)
{
    public Edges(float all) : this(all, all, all, all) { }

    public float Across => Left + Right;

    public float Down => Top + Bottom;

    public static Edges Parse(string text)
    {
        var parts = text.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        var numbers = new float[parts.Length];
        for (var i = 0; i < parts.Length; i++)
        {
            if (!float.TryParse(parts[i], CultureInfo.InvariantCulture, out numbers[i]))
                throw new FormatException($"\"{parts[i]}\" is no number");
        }
        return numbers.Length switch
        {
            1 => new Edges(numbers[0]),
            2 => new Edges(numbers[0], numbers[0], numbers[1], numbers[1]),
            4 => new Edges(numbers[0], numbers[1], numbers[2], numbers[3]),
            _ => throw new FormatException($"\"{text}\" needs one, two or four numbers"),
        };
    }

    public static Edges operator *(Edges edges, float by) => new(edges.Left * by, edges.Right * by, edges.Top * by, edges.Bottom * by);
}
