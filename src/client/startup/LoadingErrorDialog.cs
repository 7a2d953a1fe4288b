/*
 * LoadingScreen copies this dialog when start-up reports a state beyond DONE, and destroys it once
 * the state is DONE or lower again. Prepare may run several times on the same copy, so it sets all
 * three panels anew and then fills in the texts for the state. The buttons lead to a reboot or to
 * the store.
 */
using Zorth.Client.Links;
using Zorth.Client.Ui;
using Zorth.Engine;

namespace Zorth.Client.Startup;

/// <summary>Explains why the game can't start: no connection, maintenance, an old version of the client, or a ban.</summary>
public sealed class LoadingErrorDialog : Behaviour
{
    /// <summary>
    /// Bootstrap also looks for this key to judge whether the server's texts are usable; if it is
    /// missing there, the game's own texts are loaded.
    /// </summary>
    public const string Title = "MT_ERROR";

    [Bound] private SceneObject m_errorDialog = null!;
    [Bound] private SceneObject m_versionDialog = null!;
    [Bound] private TextLocalizer m_versionButton = null!;
    [Bound] private SceneObject m_banDialog = null!;
    [Bound] private TextLocalizer m_dialogTitle = null!;
    [Bound] private TextLocalizer m_dialogText = null!;
    [Bound] private TextLocalizer m_banDialogTitle = null!;
    [Bound] private TextLocalizer m_banTitle = null!;
    [Bound] private TextLocalizer m_banReason = null!;
    [Bound] private CountdownTimer m_timer = null!;
    [Bound] private SceneObject m_banTime = null!;

    protected override void OnEnable() => this.TakeKeys();

    protected override void OnUpdate() => ScreenKeys.ClickMain(this, Object);

    public void Prepare(Bootstrap.State state)
    {
        var isBan = state is Bootstrap.State.ERROR_BANNED or Bootstrap.State.ERROR_SUSPENDED;
        m_banDialog.Active = isBan;
        m_versionDialog.Active = state == Bootstrap.State.ERROR_TOO_OLD;
        // Takes every state that the other two panels don't, so exactly one panel is active.
        m_errorDialog.Active = !isBan && !m_versionDialog.Active;
        // Without a store the player has to install the new version elsewhere and then restarts.
        m_versionButton.TextID = StorePage.Exists ? "MB_UPDATE" : "MB_RESTART";
        switch (state)
        {
            case Bootstrap.State.ERROR or Bootstrap.State.ERROR_MAINTENANCE:
                m_dialogTitle.TextID = Title;
                m_dialogText.TextID = state == Bootstrap.State.ERROR ? "SPLASH_ERROR_CONNECTION" : "SPLASH_ERROR_MAINTENANCE";
                break;
            case Bootstrap.State.ERROR_BANNED:
                PrepareBan("MT_BANNED", "SPLASH_ERROR_BANNED", null);
                break;
            case Bootstrap.State.ERROR_SUSPENDED:
                // The end is read at this moment, so Bootstrap must have set it before it
                // announces the state.
                PrepareBan("MT_SUSPENDED", "SPLASH_ERROR_SUSPENDED", Bootstrap.Instance?.LoginBanEnd);
                break;
        }
    }

    private void PrepareBan(string title, string text, long? end)
    {
        m_banDialogTitle.TextID = title;
        m_banTitle.TextID = text;
        var reason = Bootstrap.Instance?.LoginErrorMessage ?? "";
        m_banReason.TextID = reason;
        m_banReason.Object.Active = reason.Length > 0;
        // A ban without an end passes null, which hides the countdown and leaves the timer
        // untouched.
        m_banTime.Active = end != null;
        if (end is { } time)
            m_timer.TargetTimeStamp = time;
    }

    /// <summary>Restarts the game, which may have stopped trying to connect.</summary>
    public void Restart() => AppController.Instance?.Reboot();

    public void OpenStore()
    {
        // The same test chooses the button's text in Prepare; change both together, or the label
        // won't match what the click does.
        if (StorePage.Exists)
            StorePage.Open();
        else
            Restart();
    }
}
