/*
 * The base class passes the bound permissions to the plugin and routes the plugin's events to the
 * overrides here, which show or hide one dialog. Its buttons lead back: continuing makes the
 * plugin hide the dialog and request the permission a frame later. The static flag turns true only
 * when the plugin finds nothing left to grant.
 */
using Zorth.Client.Platform;
using Zorth.Client.Ui;
using Zorth.Engine;

namespace Zorth.Client.Startup;

/// <summary>Explains to the player why the game needs a permission. The game starts only when all are granted.</summary>
public sealed class AndroidPermissionsControllerImpl : AndroidPermissionsControllerBase
{
    [Bound] private SceneObject m_permissionsDialogRoot = null!;
    [Bound] private SceneObject m_buttonContinue = null!;
    [Bound] private SceneObject m_buttonMoreInfo = null!;
    [Bound] private SceneObject m_buttonSettings = null!;
    [Bound] private TextLocalizer m_textPermissionFeedback = null!;
    [Bound] private List<PermissionInfo> m_permissions = [];
    /// <summary>
    /// Kept per instance, so the texts are loaded at most once for this dialog, and not at all if
    /// it never opens.
    /// </summary>
    private bool m_localizationLoaded;

    /// <summary>Whether all permissions are granted.</summary>
    public static bool AndroidPermissionGranted { get; private set; }

    /// <summary>
    /// Null if no entry matches, so callers use a null-conditional access.
    /// </summary>
    private PermissionInfo? Find(string? permission) => m_permissions.Find(info => info.Permission == permission);

    protected override void OnCreate()
    {
        // The flag is static and outlives this object, so an earlier true must be cleared before
        // permissions are checked again.
        AndroidPermissionGranted = false;
        base.OnCreate();
    }

    protected override void OnInitializePermissions(AndroidPermissionsInitializer permissionsInitializer) =>
        permissionsInitializer.AddRequiredPermissions(m_permissions.Select(info => info.Permission));

    protected override void OnReset() => m_permissionsDialogRoot.Active = false;

    /// <summary>
    /// Also reached without any dialog, when everything was granted beforehand.
    /// </summary>
    protected override void OnAllPermissionsGranted()
    {
        m_permissionsDialogRoot.Active = false;
        AndroidPermissionGranted = true;
    }

    /// <summary>
    /// Explanation and refusal share one layout; false selects the button that continues to the
    /// system's request.
    /// </summary>
    protected override void OnPreRequestPermission(string permission) => OnPermissionDenied(permission, false);

    protected override void OnPermissionDenied(string permission, bool neverAskAgainWasChecked)
    {
        if (!m_localizationLoaded)
        {
            // At this point start-up hasn't loaded the texts yet.
            Log.Info("Loading localization because it is needed for permissions dialog...");
            Bootstrap.LoadLocalization(new Assets(), true);
            m_localizationLoaded = true;
            Log.Info("Localization loaded!");
        }
        m_permissionsDialogRoot.Active = true;
        m_textPermissionFeedback.TextID = Find(permission)?.Message;
        // Once the system won't ask again, continuing is pointless, so the info and settings
        // buttons take that button's place.
        m_buttonContinue.Active = !neverAskAgainWasChecked;
        m_buttonMoreInfo.Active = m_buttonSettings.Active = neverAskAgainWasChecked;
    }

    public void ContinueButtonClicked() => Continue();

    public void MoreInfoButtonClicked() => Device.OpenLink(Find(CurrentPermission)?.URL);

    /// <summary>Opens the system's settings. If the player grants the permission there, the game goes on by itself.</summary>
    public void SettingsButtonClicked() => AndroidPermissionsPlugin.System.OpenSettings();
}
