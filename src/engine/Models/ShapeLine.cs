using System.Numerics;

namespace Zorth.Engine;

/// <summary>The line of a recipe that describes a shape, split into position, sizes, colours and words, with the limits of the level of detail.</summary>
internal sealed class ShapeLine
{
    private static readonly HashSet<string> s_words = ["smooth", "hard", "side", "up", "keep", "mirror"];

    private readonly HashSet<string> m_words;
    private readonly ModelScope m_scope;

    public RecipeLine Line { get; }
    public ModelRules Rules { get; }

    /// <summary>The scale at which the part is drawn, along x, y and z.</summary>
    public Vector3 Size { get; }

    /// <summary>All values except words, in order.</summary>
    public string[] Values { get; }

    public string[] Measures { get; }
    public ModelPaint[] Paints { get; }

    public ShapeLine(RecipeLine line, ModelScope scope, ModelRules rules, Vector3 size)
    {
        Line = line;
        m_scope = scope;
        Rules = rules;
        Size = size;
        m_words = [.. line.Values.Where(s_words.Contains)];
        Values = [.. line.Values.Where(v => !m_words.Contains(v))];
        Measures = [.. Values.Where(RecipeLine.IsNumber)];
        Paints = [.. Values.Where(v => !RecipeLine.IsNumber(v)).Select(v => scope.Find(v, line))];
    }

    public bool Has(string word) => m_words.Contains(word);

    public ModelPaint Paint => Paints.Length > 0 ? Paints[0] : throw Line.MakeError($"a {Line.Word} without a colour");

    public ModelPaint PaintOption(string name, ModelPaint otherwise) => Line.Option(name) is { } colour ? m_scope.Find(colour, Line) : otherwise;

    public ModelPaint PaintOf(string value) => m_scope.Find(value, Line);

    public void CheckMeasures(int min, int max, string form)
    {
        if (Measures.Length < min || Measures.Length > max)
            throw Line.MakeError($"expected: {Line.Word} {form}");
    }

    public float Largest => MathF.Max(Size.X, MathF.Max(Size.Y, Size.Z));

    public int Sides(float radius) => Rules.Sides(radius, Line.IntOption("sides", int.MaxValue - 64, 3, int.MaxValue));

    public int Pieces(float length) => Rules.Pieces(length * Largest);

    public float Crease(float otherwise) => Line.Option("crease", otherwise);
}
