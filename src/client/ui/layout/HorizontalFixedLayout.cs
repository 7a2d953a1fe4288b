using Zorth.Engine;

namespace Zorth.UI;

/// <summary>Children of a plain object at a fixed distance along x.</summary>
public sealed class HorizontalFixedLayout : Behaviour
{
    [Bound] private int m_direction = 1;
    [Bound] private float m_elementWidth;

    protected override void OnEnable() => Place();

    protected override void OnChildrenChanged() => Place();

    private void Place()
    {
        for (var i = 0; i < Object.Children.Count; i++)
        {
            var child = Object.Children[i].Transform;
            child.LocalPosition = child.LocalPosition with { X = m_elementWidth * i * m_direction };
        }
    }
}
