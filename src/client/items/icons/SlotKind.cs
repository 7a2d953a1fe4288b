using System.Numerics;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Items;

/// <summary>The header over a ship's slots of one type: its icon, name and points, and how many are free. The name is left out if there is no room.</summary>
public sealed class SlotKind : Behaviour
{
    private const float Gap = 10;

    [Bound] private Image m_icon = null!;
    [Bound] private TextLocalizer m_name = null!;
    [Bound] private Label m_free = null!;
    [Bound] private Pips m_points = null!;

    public string Category { get; private set; } = "";

    /// <summary>The sprite that stands for a type of slot.</summary>
    public static string SignOf(string? category) => category switch
    {
        "ATTACK" => "burst",
        "CONTROL" => "anchor",
        "HEAL" => "wrench",
        "PROTECT" => "shield-halved",
        _ => "gear",
    };

    /// <summary>Creates the header over a row of slots; null if its template is missing.</summary>
    public static SlotKind? Create(SceneObject firstSlot, int slots, string category, int points, float spacing)
    {
        if (Content.Load<SceneObject>("SlotKind") is not { } template)
            return null;
        var kind = template.Copy(firstSlot).Require<SlotKind>();
        var rect = kind.Object.Rect;
        var height = rect.Height;
        (rect.AnchorMin, rect.AnchorMax) = (new Vector2(0, 1), new Vector2(slots, 1));
        (rect.OffsetMin, rect.OffsetMax) = (new Vector2(0, Gap), new Vector2((slots - 1) * spacing, Gap + height));
        kind.Category = category;
        kind.m_icon.Sprite = Content.Load<Sprite>(SignOf(category));
        kind.m_icon.Colour = SlotTypeRow.Get(category)?.ColourNameColour ?? Colour.White;
        kind.m_name.SetTextAndArguments("KIND_" + category);
        kind.m_name.Text.Colour = kind.m_icon.Colour;
        kind.m_points.Count = points;
        kind.m_points.Colour = kind.m_icon.Colour;
        return kind;
    }

    public void ShowFree(int free)
    {
        m_points.Filled = m_points.Count - free;
        m_free.Text = free > 0 ? "+" + free : "";
    }

    /// <summary>Shows or hides the name by the room that there is: the window's size and the language may have changed.</summary>
    protected override void OnUpdate()
    {
        var (name, sign) = (m_name.Text.PreferredWidth + 1, m_icon.Object.Rect.Width + Gap);
        m_name.Object.Active = sign + name + (m_free.Text.Length > 0 ? Gap + m_free.PreferredWidth : 0) <= Object.Rect.Width;
        m_name.Object.Rect.SetInset(RectEdge.Left, sign, name);
    }
}
