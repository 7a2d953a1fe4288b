using Zorth.Engine;

namespace Zorth;

/// <summary>Copies of one template that are shown often: handed out, taken back, used again. The owner frees each copy at most once.</summary>
public sealed class GameObjectPool
{
    private readonly SceneObject m_prefab;
    private readonly Stack<SceneObject> m_free = new();

    public GameObjectPool(SceneObject prefab, int initialSize)
    {
        m_prefab = prefab;
        if (initialSize <= 0)
            return;
        var active = prefab.Active;
        prefab.Active = false;
        for (var i = 0; i < initialSize; i++)
            m_free.Push(prefab.Copy());
        prefab.Active = active;
    }

    /// <summary>The copy freed last, as active as the template is; a new copy if none is free.</summary>
    public SceneObject Alloc()
    {
        if (!m_free.TryPop(out var go))
            return m_prefab.Copy();
        go.Active = m_prefab.Active;
        return go;
    }

    public void Free(SceneObject go, bool unparent = false)
    {
        go.Active = false;
        if (unparent)
            go.SetParent(null);
        m_free.Push(go);
    }
}
