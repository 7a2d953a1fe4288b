using System.Text;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Social.Chats;

/// <summary>Shows the length of the message that the player is writing, once it gets near the limit. Disables the button to send while there is no text.</summary>
public sealed class LineLength : Behaviour
{
    /// <summary>The share of the limit from which on the length is shown.</summary>
    private const float ShownFrom = 0.8f;

    private static readonly Colour s_fullColour = Colour.Parse("#FF8166");

    [Bound] private InputField m_input = null!;
    [Bound] private SceneObject m_chip = null!;
    [Bound] private Label m_length = null!;
    [Bound] private ControlGroup m_send = null!;
    private string? m_measuredText;

    protected override void OnUpdate()
    {
        if (ReferenceEquals(m_input.Text, m_measuredText))
            return;
        m_measuredText = m_input.Text;
        UIUtils.SetInteractable(m_send, !string.IsNullOrWhiteSpace(m_measuredText));
        var (length, maxLength) = (Encoding.UTF8.GetByteCount(m_measuredText), StaticData.GetConfigInt("CHAT_MESSAGE_MAXBYTES"));
        m_chip.Active = length >= maxLength * ShownFrom;
        m_length.Text = $"{length} / {maxLength}";
        // The next character may need four bytes.
        m_length.Colour = length > maxLength - 4 ? s_fullColour : Colour.White;
    }
}
