using System.Numerics;
using Zorth.Engine;

namespace Zorth.Battle;

/// <summary>Puts its children into a column at equal distances, each a little behind the one before.</summary>
public sealed class VerticalFixedLayout : Behaviour
{
    /// <summary>1 upwards, -1 downwards.</summary>
    [Bound] private int m_direction = 1;
    [Bound] private float m_elementHeight;

    protected override void OnEnable() => Lay();

    protected override void OnChildrenChanged() => Lay();

    private void Lay()
    {
        for (var i = 0; i < Object.Children.Count; i++)
        {
            var child = Object.Children[i].Transform;
            child.LocalPosition = new Vector3(child.LocalPosition.X, m_elementHeight * i * m_direction, i);
        }
    }
}
