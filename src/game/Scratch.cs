namespace Zorth.Game;

/// <summary>A folder for one run, gone when it ends.</summary>
internal sealed class Scratch : IDisposable
{
    public string Folder { get; } = Directory.CreateTempSubdirectory("gullwake").FullName;

    public void Dispose() => Directory.Delete(Folder, true);
}
