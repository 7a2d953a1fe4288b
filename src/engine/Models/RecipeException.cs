namespace Zorth.Engine;

/// <summary>A mistake in a recipe or map file, told with the file and the line.</summary>
public sealed class RecipeException(string file, int line, string problem) : Exception($"{file}({line}): {problem}")
{
    public string File { get; } = file;
    public int Line { get; } = line;
}
