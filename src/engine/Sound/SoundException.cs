namespace Zorth.Engine;

/// <summary>An error in a sound recipe, with file and line.</summary>
public sealed class SoundException(string file, int line, string text) : Exception($"{file}({line}): {text}");
