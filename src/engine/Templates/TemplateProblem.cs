namespace Zorth.Engine;

/// <summary>A mistake in a template, with its place.</summary>
public sealed record TemplateProblem(string File, int Line, string Text)
{
    public override string ToString() => $"{File}({Line}): {Text}";
}
