using Zorth.Engine;

namespace Zorth.Client.Ui;

/// <summary>Places the children of an object in the world at a fixed distance from each other along x.</summary>
public sealed class HorizontalFixedLayout : Behaviour
{
    /// <summary>1 to the right, -1 to the left.</summary>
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
