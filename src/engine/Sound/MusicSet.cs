namespace Zorth.Engine;

/// <summary>A mood: its tempo, its scale, and who plays the lead, the second, the chords and the picking.</summary>
internal sealed record MusicSet(string Name, float Bpm, Dictionary<string, string> Roles, string Scale);
