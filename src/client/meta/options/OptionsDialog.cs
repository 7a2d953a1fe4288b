/*
 * Applies the player's settings while the options dialog is open and reports which toggles were
 * changed. OnEnable notes the value of each child toggle and decides which entries can be seen.
 * The public methods then pass new values on to the audio, quality and chat code, or open another
 * page. OnDisable saves the preferences, compares the toggles with the noted values and logs the
 * differences. Music and effects are each muted by a switch or by a low slider, so the handler of
 * one must also look at the state of the other.
 */
using System.Globalization;
using Zorth.Client.Accounts;
using Zorth.Client.Audio;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Platform;
using Zorth.Client.Social.Chats;
using Zorth.Client.Startup;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;

namespace Zorth.Client.Meta.Options;

/// <summary>The player's options. Each toggle and slider stores its own option; the methods here apply changes at once.</summary>
public sealed class OptionsDialog : Dialog
{
    /// <summary>
    /// OnEnable shows the customize button only if this template can be loaded, and Customize
    /// copies the same template.
    /// </summary>
    private const string CustomizeTemplate = "CustomizeControls";
    /// <summary>
    /// A volume at or below this counts as muted: a slider at 0.005 mutes its group, one at 0.02
    /// doesn't.
    /// </summary>
    private const float Silent = 0.01f;

    [Bound] private SceneObject? m_languageTab;
    [Bound] private SceneObject? m_miscTitle;
    [Bound] private SceneObject? m_chatPrefixOption;
    [Bound] private TextLocalizer? m_chatPrefixLabel;
    [Bound] private OptionsToggle? m_autopilotToggle;
    [Bound] private SceneObject? m_autopilotOption;
    [Bound] private SceneObject? m_copilotOption;
    [Bound] private SceneObject? m_customizeButton;
    [Bound] private SceneObject? m_contactSupportTabButton;
    [Bound] private SceneObject? m_eraseButton;
    [Bound] private SceneObject? m_privacyButton;
    /// <summary>
    /// Toggle values by toggle id, as they were when the dialog was enabled. OnDisable compares
    /// against them.
    /// </summary>
    private readonly Dictionary<string, bool> m_entrySettings = [];

    public static OptionsDialog Create() => GetInstance<OptionsDialog>(DialogAssets.Require(nameof(OptionsDialog)));

    [Door("options")]
    private static void Open() => Create().Show();

    /// <summary>
    /// Built anew on each access, so an event carries the level at the time it is logged.
    /// </summary>
    private static Dictionary<string, string> Level => new() { ["captain_level"] = Captain.Level.ToString(CultureInfo.InvariantCulture) };

    /// <summary>
    /// Accepts null, since the bound objects of this dialog are nullable.
    /// </summary>
    private static void Show(SceneObject? o, bool shown)
    {
        if (o != null)
            o.Active = shown;
    }

    protected override void OnEnable()
    {
        // Values from an earlier opening must go, or OnDisable would compare against them.
        m_entrySettings.Clear();
        foreach (var toggle in GetAllInChildren<OptionsToggle>(true))
            m_entrySettings[toggle.Id] = toggle.GetValue();
        Show(m_languageTab, !Market.IsChina && Localization.Instance.GetLocales().Length > 1);
        Analytics.Log("settings_shown", Level, true);

        // Staff is tested first, so an account with both privileges gets "[DEV]". With neither,
        // the prefix is null, and the title and the option are hidden below.
        var prefix = Account.Current.HasPrivilege(Privilege.Flags.STAFF) ? "[DEV]" : Account.Current.HasPrivilege(Privilege.Flags.CHAT_MODERATOR) ? "[MOD]" : null;
        m_chatPrefixLabel?.SetArguments(prefix);
        Show(m_miscTitle, prefix != null);
        Show(m_chatPrefixOption, prefix != null);

        // The toggle is set to off before its option is hidden; otherwise autopilot could stay on
        // with no visible way to turn it off.
        if (!Captain.IsAutoPilotAllowed)
            m_autopilotToggle?.OnValueChanged(false);
        Show(m_autopilotOption, Captain.IsAutoPilotAllowed);
        Show(m_copilotOption, Captain.IsAutoPilotAllowed);
        Show(m_customizeButton, Content.Load<SceneObject>(CustomizeTemplate) != null);
        Show(m_contactSupportTabButton, Bootstrap.Instance is { IsSupportEnabled: true, Support: not null });
        Show(m_privacyButton, Orvex.PrivacyWeb.IsAvailable);
        Show(m_eraseButton, Orvex.PrivacyWeb.IsAvailable);
    }

    protected override void OnDisable()
    {
        ZorthPrefs.Save();
        // When the whole scene ends, as with a lost connection, those who listen end with it.
        if (DialogManager.Instance is { IsOn: true })
            ZorthOptions.Changed.Invoke();
        // Holds the new values, as "True" or "False", of toggles that differ from their noted
        // value. A toggle without a noted value is skipped.
        var changed = new Dictionary<string, string>();
        foreach (var toggle in GetAllInChildren<OptionsToggle>(true))
        {
            if (m_entrySettings.TryGetValue(toggle.Id, out var before) && toggle.GetValue() != before)
                changed[toggle.Id] = toggle.GetValue().ToString();
        }
        // This check must come before the level is added, or the dictionary would never be empty
        // and an event would be logged at each closing.
        if (changed.Count == 0)
            return;
        foreach (var (key, value) in Level)
            changed[key] = value;
        Analytics.Log("control_options_changed", changed, true);
    }

    /// <summary>Lets the player move the controls of the battle screen.</summary>
    public void Customize()
    {
        if (Content.Load<SceneObject>(CustomizeTemplate) is not { } template)
            return;
        // The copy is put under this dialog's parent, so it is a sibling of the dialog and not
        // part of it.
        template.Copy(Object.Parent);
        Analytics.Log("customize_controls_shown", Level, true);
    }

    /// <summary>
    /// Switching music on doesn't unmute it while the slider is down: with true and a volume of 0,
    /// the group stays muted.
    /// </summary>
    public void EnableMusicChanged(bool value) => AudioSettings.Instance?.MuteMusic(!value || Volume(SoundEvents.MusicGroup) <= Silent, true);

    public void MusicValueChanged(float value)
    {
        SoundEvents.Group(SoundEvents.MusicGroup).Volume = Math.Clamp(value, 0, 1);
        // The stored switch is read here, so moving the slider up doesn't unmute music that is
        // switched off. With 0.5 and the switch on, the volume becomes 0.5 and the mute is lifted.
        AudioSettings.Instance?.MuteMusic(value <= Silent || !ZorthOptions.GetBool("audio.music_enabled"), false);
    }

    /// <summary>
    /// Works with EffectsValueChanged as the music pair does: the switch checks the volume, and the
    /// slider checks the stored switch.
    /// </summary>
    public void EnableEffectsChanged(bool value) => AudioSettings.Instance?.MuteEffects(!value || Volume(SoundEvents.EffectsGroup) <= Silent, true);

    public void EffectsValueChanged(float value)
    {
        SoundEvents.Group(SoundEvents.EffectsGroup).Volume = Math.Clamp(value, 0, 1);
        AudioSettings.Instance?.MuteEffects(value <= Silent || !ZorthOptions.GetBool("audio.effects_enabled"), false);
    }

    private static float Volume(string group) => SoundEvents.Group(group).Volume;

    public void HalfResolutionChanged(bool value) => QualityOptions.HalfResolution = value;

    public void ChatPrefixEnabledChanged(bool value) => ChatController.SenderPrefix = value;

    /// <summary>Opens the privacy page where an account can be erased.</summary>
    public void EraseAccountData() => Orvex.PrivacyWeb.Open(Bootstrap.Instance?.Session, "", new Dictionary<string, string> { ["scrollToErasure"] = "true" });

    /// <summary>Opens the customer support's page, and tells it the player's id.</summary>
    public void ContactSupport() => Bootstrap.Instance?.Support?.ShowFAQs(new Dictionary<string, object>
    {
        ["customMetadata"] = new Dictionary<string, object> { ["gullwake_user_id"] = PlayedMap.PlayerID.ToString(CultureInfo.InvariantCulture) },
    });
}
