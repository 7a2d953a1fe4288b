namespace Zorth.Engine;

/// <summary>A mistake in a recipe, with its file and line.</summary>
public sealed class SoundException(string file, int line, string text) : Exception($"{file}({line}): {text}");
