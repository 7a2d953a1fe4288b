/*
 * Hands id and arguments to the localizer together, so that the text is built with both.
 */
using Zorth.Engine;

namespace Zorth.Client.Ui;

/// <summary>An open tooltip.</summary>
public sealed class ToolTipContent : Behaviour
{
    [Bound] private TextLocalizer m_text = null!;

    public void SetText(string? id, object?[]? arguments) => m_text.SetTextAndArguments(id, arguments);
}
