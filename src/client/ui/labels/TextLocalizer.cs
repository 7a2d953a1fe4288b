using Zorth.Engine;

namespace Zorth.Client.Ui;

/// <summary>
/// Fills the label beside it with a text of the game, in the current language. Without an id it leaves the label alone.
/// Arguments are shown as they are: a label with markup escapes them, unless they are a <see cref="TrustedMarkup"/>.
/// </summary>
public sealed class TextLocalizer : Behaviour
{
    [Bound] private string? m_textID;
    private object?[]? m_arguments;
    private Label? m_text;

    public string? TextID
    {
        get => m_textID;
        set
        {
            m_textID = value ?? "";
            RefreshText();
        }
    }

    public IReadOnlyList<object?>? Arguments => m_arguments;

    public Label Text => m_text ??= Require<Label>();

    public void SetArguments(params object?[]? arguments)
    {
        m_arguments = arguments;
        RefreshText();
    }

    public void SetTextAndArguments(string? id, params object?[]? arguments)
    {
        m_arguments = arguments;
        TextID = id;
    }

    protected override void OnEnable()
    {
        Localization.Instance.Refreshed.AddListener(RefreshText);
        RefreshText();
    }

    protected override void OnDisable() => Localization.Instance.Refreshed.RemoveListener(RefreshText);

    public void RefreshText()
    {
        if (!Enabled || m_textID == null)
            return;
        var text = m_textID.Length == 0 ? "" : Localization.Instance.Get(m_textID);
        // An id without a text may be anything that a server wrote.
        if (text == m_textID && Text.Rich)
            text = Markup.Escape(text);
        // A text of the game that waits for its values says nothing yet.
        Text.Text = m_arguments != null ? Fill(text, m_arguments, Text.Rich) : text != m_textID && text.Contains("{0", StringComparison.Ordinal) ? "" : text;
    }

    /// <summary>Puts values into a text. One that can't take them, such as one with a stray brace, is shown as it is.</summary>
    public static string Fill(string text, object?[] arguments, bool rich = false)
    {
        if (rich)
            arguments = Array.ConvertAll(arguments, value => value is string plain ? Markup.Escape(plain) : value);
        try
        {
            return string.Format(StringUtils.Culture, text, arguments);
        }
        catch (FormatException e)
        {
            Log.Error($"The text \"{text}\" can't take its {arguments.Length} values: {e.Message}");
            return text;
        }
    }
}
