using Zorth.Engine;

namespace Zorth.Client.Ui;

/// <summary>Places the sprites below an object in the world side by side along x. Children without a sprite stay where they are.</summary>
public sealed class HorizontalSpriteLayout : Behaviour
{
    /// <summary>1 to the right, -1 to the left.</summary>
    [Bound] private int m_direction = 1;

    /// <summary>0 lets the row begin at the object, 0.5 centres it there, 1 lets it end there.</summary>
    [Bound] private float m_pivot;
    [Bound] private float m_padding;

    protected override void OnEnable() => Place();

    protected override void OnChildrenChanged() => Place();

    private void Place()
    {
        var sprites = new List<(Transform Transform, float Width)>();
        foreach (var child in Object.Children)
        {
            if (child.Active && child.GetInChildren<SpriteRenderer>() is { } sprite)
                sprites.Add((child.Transform, sprite.WorldBounds.Size.X));
        }
        var at = -m_pivot * (sprites.Sum(sprite => sprite.Width) + m_padding * Math.Max(0, sprites.Count - 1));
        foreach (var (transform, width) in sprites)
        {
            transform.LocalPosition = transform.LocalPosition with { X = (at + width / 2) * m_direction };
            at += width + m_padding;
        }
    }
}
