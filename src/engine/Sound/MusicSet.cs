namespace Zorth.Engine;

/// <summary>A set of pieces for one mood, with its tempo, its scale, and the instrument for each role, such as lead and chords.</summary>
internal sealed record MusicSet(string Name, float Bpm, Dictionary<string, string> Roles, string Scale);
