namespace Zorth.Engine;

/// <summary>An error in a model or map file, with file and line.</summary>
public sealed class RecipeException(string file, int line, string problem) : Exception($"{file}({line}): {problem}")
{
    public string File { get; } = file;
    public int Line { get; } = line;
}
