namespace Zorth.Engine;

/// <summary>A scene change under way.</summary>
public sealed class SceneLoad(string name)
{
    public string Name { get; } = name;

    /// <summary>0 to 0.9 while the scene is read, 1 after the change.</summary>
    public float Progress { get; internal set; }

    public bool IsDone { get; internal set; }

    /// <summary>A later request took its place, or the scene could not be read.</summary>
    public bool IsDropped { get; internal set; }

    /// <summary>The scene is missing or broken; the old one stays.</summary>
    public bool HasFailed { get; internal set; }

    internal Task<IReadOnlyList<SceneObject>>? Work;
    internal float Shown;
}
