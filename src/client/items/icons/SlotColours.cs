using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Items;

/// <summary>How a slot looks that takes so many kinds of things: a ground and the free points of each.</summary>
public sealed class SlotColours : Behaviour
{
    [Bound] private List<Image> m_backgrounds = [];
    [Bound] private List<Label> m_points = [];

    /// <summary>A plus where things can be put.</summary>
    [Bound] private Image? m_sign;

    public IReadOnlyList<Image> Backgrounds => m_backgrounds;

    public IReadOnlyList<Label> Points => m_points;

    /// <summary>Shows what belongs here in place of the plus.</summary>
    public void ShowSign(string category)
    {
        m_sign?.Sprite = Content.Load<Sprite>(SlotKind.SignOf(category));
        m_sign?.Colour = SlotTypeRow.Get(category)?.ColourNameColour ?? Colour.White;
    }
}
