namespace Zorth.Engine;

/// <summary>A scene: root objects that are loaded and destroyed together.</summary>
public sealed class Scene(string name)
{
    internal readonly List<SceneObject> RootList = [];

    public string Name { get; } = name;

    public IReadOnlyList<SceneObject> Roots => RootList;

    internal void Attach(SceneObject root, int index = -1)
    {
        root.RootOf = this;
        RootList.Insert(index < 0 ? RootList.Count : Math.Min(index, RootList.Count), root);
    }
}
