namespace Zorth.Engine;

/// <summary>An error in a template, with file and line.</summary>
public sealed record TemplateProblem(string File, int Line, string Text)
{
    public override string ToString() => $"{File}({Line}): {Text}";
}
