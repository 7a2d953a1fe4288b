/*
 * Shows a flag and a name that are looked up for the row's own locale rather than the current one,
 * and passes that locale to the language tab on a click.
 */
using Zorth.Client.Ui;
using Zorth.Engine;

namespace Zorth.Client.Meta.Options;

/// <summary>A row for one language, with its flag.</summary>
public sealed class LanguageSelectionEntry : Behaviour
{
    [Bound] private Toggle m_background = null!;
    [Bound] private Image m_flag = null!;
    [Bound] private Label m_languageName = null!;
    private OptionsLanguageDialogTab? m_dialog;
    private string m_locale = "";

    public void Prepare(OptionsLanguageDialogTab dialog, string locale)
    {
        (m_dialog, m_locale) = (dialog, locale);
        m_flag.Sprite = Flags.Load(Localization.Instance.Get("LANGUAGE_FLAG", locale), false);
        // Without a flag picture the image is hidden.
        m_flag.Object.Active = m_flag.Sprite != null;
        m_languageName.Text = Localization.Instance.Get("LANGUAGE_NAME", locale);
        m_background.Value = locale == Localization.Instance.Locale;
    }

    /// <summary>
    /// Does nothing until Prepare has set the dialog.
    /// </summary>
    public void OnClick() => m_dialog?.SetLocale(m_locale);
}
