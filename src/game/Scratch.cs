namespace Zorth.Game;

/// <summary>A temporary folder that is deleted when this is disposed of.</summary>
internal sealed class Scratch : IDisposable
{
    public string Folder { get; } = Directory.CreateTempSubdirectory("gullwake").FullName;

    public void Dispose() => Directory.Delete(Folder, true);
}
