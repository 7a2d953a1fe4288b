namespace Zorth.Engine;

/// <summary>Sets the opacity of everything below its object, and whether it can be used. Groups further up count too: opacities are multiplied.</summary>
public sealed class ControlGroup : Behaviour
{
    [Bound] private float m_opacity = 1;
    [Bound] private bool m_interactable = true;
    [Bound] private bool m_takesPointers = true;
    [Bound] private bool m_ignoresParents;

    public ControlGroup() => UiPart = UiPart.Group;

    public float Opacity
    {
        get => m_opacity;
        set => m_opacity = Math.Clamp(value, 0, 1);
    }

    /// <summary>Whether the controls below work. If not, they look disabled.</summary>
    public bool Interactable
    {
        get => m_interactable;
        set => m_interactable = value;
    }

    /// <summary>Whether pointers hit the objects below, or what is behind them.</summary>
    public bool TakesPointers
    {
        get => m_takesPointers;
        set => m_takesPointers = value;
    }

    /// <summary>Whether groups further up are ignored.</summary>
    public bool IgnoresParents
    {
        get => m_ignoresParents;
        set => m_ignoresParents = value;
    }

    internal static bool IsInteractable(SceneObject o)
    {
        for (var node = o; node != null; node = node.Parent)
        {
            if (node.Get<ControlGroup>() is not { Enabled: true } group)
                continue;
            if (!group.m_interactable)
                return false;
            if (group.m_ignoresParents)
                return true;
        }
        return true;
    }

    internal static bool TakesPointersAt(SceneObject? o)
    {
        for (var node = o; node != null; node = node.Parent)
        {
            if (node.Get<ControlGroup>() is { Enabled: true, m_takesPointers: false })
                return false;
        }
        return true;
    }

    internal static float OpacityOver(SceneObject? o)
    {
        var opacity = 1f;
        for (var node = o; node != null; node = node.Parent)
        {
            if (node.Get<ControlGroup>() is not { Enabled: true } group)
                continue;
            opacity *= group.m_opacity;
            if (group.m_ignoresParents)
                break;
        }
        return opacity;
    }
}
