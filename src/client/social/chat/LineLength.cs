using System.Text;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Social.Chats;

/// <summary>Tells over the line that one writes how long it is, once it nears what the server takes. What is empty can't be sent.</summary>
public sealed class LineLength : Behaviour
{
    /// <summary>Nobody needs to know before this share of it.</summary>
    private const float Near = 0.8f;

    private static readonly Colour s_full = Colour.Parse("#FF8166");

    [Bound] private InputField m_input = null!;
    [Bound] private SceneObject m_chip = null!;
    [Bound] private Label m_length = null!;
    [Bound] private ControlGroup m_send = null!;
    private string? m_told;

    protected override void OnUpdate()
    {
        if (ReferenceEquals(m_input.Text, m_told))
            return;
        m_told = m_input.Text;
        UIUtils.SetInteractable(m_send, !string.IsNullOrWhiteSpace(m_told));
        var (length, most) = (Encoding.UTF8.GetByteCount(m_told), StaticData.GetConfigInt("CHAT_MESSAGE_MAXBYTES"));
        m_chip.Active = length >= most * Near;
        m_length.Text = $"{length} / {most}";
        // What comes next may have four.
        m_length.Colour = length > most - 4 ? s_full : Colour.White;
    }
}
