namespace Zorth.Engine;

/// <summary>Shows one of several versions of an object, from fine to coarse, by its size on the screen.</summary>
public sealed class LevelOfDetail : Behaviour
{
    [Bound] private List<SceneObject> m_levels = [];
    /// <summary>The least size in pixels for each level; the last one needs none.</summary>
    [Bound] private List<float> m_pixels = [];
    [Bound] private float m_size = 1;
    [Bound] private int m_forced = -1;
    private int m_shown = -1;

    /// <summary>The versions of the object, from fine to coarse.</summary>
    public List<SceneObject> Levels => m_levels;

    /// <summary>The object's size in the world.</summary>
    public float Size { get => m_size; set => m_size = value; }

    /// <summary>The level to show whatever the size on the screen; -1 chooses it by the size.</summary>
    public int Forced
    {
        get => m_forced;
        set
        {
            m_forced = value;
            Choose();
        }
    }

    public int Shown => m_shown;

    protected internal override void OnEnable()
    {
        m_shown = -1;
        Choose();
    }

    protected internal override void OnLateUpdate() => Choose();

    private void Choose()
    {
        if (m_levels.Count == 0 || !HasObject)
            return;
        var level = m_forced;
        if (level < 0)
        {
            var pixels = Camera.Main is { } camera ? m_size * camera.PixelsPerUnit(Transform.Position) : float.MaxValue;
            level = 0;
            // A finer level needs a tenth more, so that it doesn't flicker between two.
            while (level < m_levels.Count - 1 && level < m_pixels.Count && pixels < m_pixels[level] * (level < m_shown ? 1.1f : 1))
                level++;
        }
        level = Math.Min(level, m_levels.Count - 1);
        if (level == m_shown)
            return;
        m_shown = level;
        for (var i = 0; i < m_levels.Count; i++)
            m_levels[i].Active = i == level;
    }
}
