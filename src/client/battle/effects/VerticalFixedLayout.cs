using System.Numerics;
using Zorth.Engine;

namespace Zorth.Client.Battle.SeaEffects;

/// <summary>Puts its children into a column with equal distances; each stands one unit behind the one before.</summary>
public sealed class VerticalFixedLayout : Behaviour
{
    /// <summary>1 for a column that grows upwards, -1 for one that grows downwards.</summary>
    [Bound] private int m_direction = 1;
    [Bound] private float m_elementHeight;

    protected override void OnEnable() => Place();

    protected override void OnChildrenChanged() => Place();

    private void Place()
    {
        for (var i = 0; i < Object.Children.Count; i++)
        {
            var child = Object.Children[i].Transform;
            child.LocalPosition = new Vector3(child.LocalPosition.X, m_elementHeight * i * m_direction, i);
        }
    }
}
