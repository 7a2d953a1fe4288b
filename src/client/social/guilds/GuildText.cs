using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Rules.Guilds;

namespace Zorth.Client.Social.Guilds;

/// <summary>A text that a guild gives itself, with its length and whether it will do.</summary>
public sealed class GuildText : Behaviour
{
    /// <summary>NAME, TAG or DESC, as in the names of the settings.</summary>
    [Bound] private string m_part = "";
    [Bound] private InputField m_field = null!;
    [Bound] private Label m_length = null!;
    [Bound] private SceneObject m_good = null!;
    [Bound] private ToolTip m_error = null!;

    /// <summary>Without spaces around it: nobody sees those.</summary>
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

    public bool HasLength => GuildRules.HasLength(Text, m_part);

    protected override void OnEnable()
    {
        m_field.Limit = GuildRules.MaxLength(m_part);
        // A long text runs on in the next line by itself.
        if (m_field.ManyLines)
            m_field.Filter = (_, _, typed) => typed == '\n' ? '\0' : typed;
        m_error.SetArguments(GuildRules.MinLength(m_part), GuildRules.MaxLength(m_part));
        ShowLength();
    }

    public void ShowLength() => m_length.Text = $"{Text.Length} / {GuildRules.MaxLength(m_part)}";

    /// <summary>Null while nobody knows.</summary>
    public void ShowVerdict(bool? isGood)
    {
        m_good.Active = isGood == true;
        m_error.Object.Active = isGood == false;
    }
}
