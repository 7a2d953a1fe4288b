using Zorth.Engine;

namespace Zorth.Client.Ui;

/// <summary>
/// Fills the label on the same object with a text of the game, in the current language. Without an id it leaves the label alone.
/// Arguments are shown as they are: a label with markup escapes them, unless they are a <see cref="TrustedMarkup"/>.
/// One that depends on the language itself is a <see cref="LocalizedText"/>.
/// </summary>
public sealed class TextLocalizer : Behaviour
{
    [Bound] private string? m_textID;
    private object?[]? m_arguments;
    private Label? m_text;
    private Func<string?>? m_make;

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

    protected override void OnEnable() => RefreshText();

    public void RefreshText()
    {
        if (Enabled && m_textID != null)
            Text.SetText(m_make ??= Make);
    }

    private string Make()
    {
        if (m_textID!.Length == 0)
            return "";
        var text = Localization.Instance.Get(m_textID);
        // An id without a text may be anything that a server wrote.
        if (text == m_textID && Text.Rich)
            text = Markup.Escape(text);
        return m_arguments != null ? Fill(text, m_arguments, Text.Rich) : text;
    }

    /// <summary>Inserts arguments into a text. A text with a faulty format, such as a stray brace, is returned as it is.</summary>
    public static string Fill(string text, object?[] arguments, bool rich = false)
    {
        if (rich)
            arguments = Array.ConvertAll(arguments, value => value is string or LocalizedText ? Markup.Escape(value.ToString()!) : value);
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
