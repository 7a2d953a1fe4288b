using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Rules.Guilds;

namespace Zorth.Client.Social.Guilds;

/// <summary>A text field for a guild's name, tag or description. Shows the text's length, and whether the text is allowed.</summary>
public sealed class GuildText : Behaviour
{
    /// <summary>NAME, TAG or DESC, as in the names of the settings.</summary>
    [Bound] private string m_part = "";
    [Bound] private InputField m_field = null!;
    [Bound] private Label m_length = null!;
    [Bound] private SceneObject m_good = null!;
    [Bound] private ToolTip m_error = null!;

    /// <summary>The text, without spaces at its start and end.</summary>
    public string Text
    {
        get => m_field.Text.Trim();
        set
        {
            m_field.Text = value;
            ShowLength();
        }
    }

    public InputField Field => m_field;

    /// <summary>Whether the text's length is allowed.</summary>
    public bool HasLength => GuildRules.HasLength(Text, m_part);

    protected override void OnEnable()
    {
        m_field.Limit = GuildRules.MaxLength(m_part);
        // No line breaks: long texts are wrapped.
        if (m_field.ManyLines)
            m_field.Filter = (_, _, typed) => typed == '\n' ? '\0' : typed;
        m_error.SetArguments(GuildRules.MinLength(m_part), GuildRules.MaxLength(m_part));
        ShowLength();
    }

    public void ShowLength() => m_length.Text = $"{Text.Length} / {GuildRules.MaxLength(m_part)}";

    /// <summary>Shows whether the text is allowed; null while that isn't known.</summary>
    public void ShowVerdict(bool? isGood)
    {
        m_good.Active = isGood == true;
        m_error.Object.Active = isGood == false;
    }
}
