/*
 * Lists the languages to choose from, and builds the list anew when the page is enabled and after
 * SetLocale.
 */
using Zorth.Client.Ui;
using Zorth.Engine;

namespace Zorth.Client.Meta.Options;

/// <summary>The page of the options with the list of languages.</summary>
public sealed class OptionsLanguageDialogTab : DialogTab
{
    [Bound] private SceneObject m_root = null!;
    [Bound] private SceneObject m_entry = null!;

    protected override void OnEnable()
    {
        base.OnEnable();
        Build();
    }

    private void Build()
    {
        m_root.DestroyChildren();
        foreach (var locale in Localization.Instance.GetLocales())
        {
            // A locale gets an entry only if its own text for LanguageEnabled isn't empty.
            if (Localization.Instance.Get(Localization.LanguageEnabled, locale).Length > 0)
                m_entry.Copy(m_root, locale).Require<LanguageSelectionEntry>().Prepare(this, locale);
        }
    }

    public void SetLocale(string locale)
    {
        Localization.Instance.Locale = locale;
        // Must follow the change of locale, so that the entries are prepared under the new one.
        Build();
    }
}
