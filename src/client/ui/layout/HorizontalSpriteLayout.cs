using Zorth.Engine;

namespace Zorth.UI;

/// <summary>Sprites of a plain object side by side along x.</summary>
public sealed class HorizontalSpriteLayout : Behaviour
{
    [Bound] private int m_direction = 1;

    /// <summary>0 begins at the object, 0.5 is centred on it, 1 ends there.</summary>
    [Bound] private float m_pivot;
    [Bound] private float m_padding;

    protected override void OnEnable() => Place();

    protected override void OnChildrenChanged() => Place();

    private void Place()
    {
        var sprites = new List<(Transform Transform, float Width)>();
        foreach (var child in Object.Children)
        {
            if (child.Active && child.GetInChildren<SpriteRenderer>() is { } renderer)
                sprites.Add((child.Transform, renderer.WorldBounds.Size.X));
        }
        var total = sprites.Sum(sprite => sprite.Width) + m_padding * Math.Max(0, sprites.Count - 1);
        var at = -m_pivot * total;
        foreach (var (transform, width) in sprites)
        {
            transform.LocalPosition = transform.LocalPosition with { X = (at + width / 2) * m_direction };
            at += width + m_padding;
        }
    }
}
