using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Items;

/// <summary>The look of a slot that takes a certain number of types: a background and the free points for each type.</summary>
public sealed class SlotColours : Behaviour
{
    [Bound] private List<Image> m_backgrounds = [];
    [Bound] private List<Label> m_points = [];

    /// <summary>The plus that invites to fit something.</summary>
    [Bound] private Image? m_sign;

    public IReadOnlyList<Image> Backgrounds => m_backgrounds;

    public IReadOnlyList<Label> Points => m_points;

    /// <summary>Shows the icon of the slot's type instead of the plus.</summary>
    public void ShowSign(string category)
    {
        m_sign?.Sprite = Content.Load<Sprite>(SlotKind.SignOf(category));
        m_sign?.Colour = SlotTypeRow.Get(category)?.ColourNameColour ?? Colour.White;
    }
}
