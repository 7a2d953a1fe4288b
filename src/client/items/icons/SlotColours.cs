using Zorth.Engine;

namespace Zorth.Meta;

/// <summary>How a slot looks that takes so many kinds of things: a ground and the free points of each.</summary>
public sealed class SlotColours : Behaviour
{
    [Bound] private List<Image> m_backgrounds = [];
    [Bound] private List<Label> m_points = [];

    public IReadOnlyList<Image> Backgrounds => m_backgrounds;

    public IReadOnlyList<Label> Points => m_points;
}
