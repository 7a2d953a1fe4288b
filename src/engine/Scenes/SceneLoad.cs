namespace Zorth.Engine;

/// <summary>A change to another scene that has been requested, with its progress.</summary>
public sealed class SceneLoad(string name)
{
    public string Name { get; } = name;

    /// <summary>The progress: 0 to 0.9 while the scene is being read, 1 after the change.</summary>
    public float Progress { get; internal set; }

    public bool IsDone { get; internal set; }

    /// <summary>Whether the change won't happen, because of a later request or because the scene can't be read.</summary>
    public bool IsDropped { get; internal set; }

    /// <summary>Whether the scene is missing or can't be read; the old one stays.</summary>
    public bool HasFailed { get; internal set; }

    internal Task<IReadOnlyList<SceneObject>>? Work;
    internal float Shown;
}
