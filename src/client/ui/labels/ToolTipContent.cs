using Zorth.Engine;

namespace Zorth.UI;

/// <summary>An open tooltip. It goes when any finger or button is released.</summary>
public sealed class ToolTipContent : Behaviour
{
    [Bound] private TextLocalizer m_text = null!;
    private bool m_held;

    public void SetText(string? id, object?[]? arguments) => m_text.SetTextAndArguments(id, arguments);

    protected override void OnUpdate()
    {
        var held = Pointers.All.Any(pointer => pointer.IsDown);
        if (m_held && !held)
            Object.Destroy();
        m_held = held;
    }
}
