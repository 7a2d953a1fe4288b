using Zorth.Engine;

namespace Zorth.Client.Startup;

/// <summary>Lists the permissions that the game needs, and handles the events of the <see cref="AndroidPermissionsPlugin"/> on the same object, which requests them.</summary>
public abstract class AndroidPermissionsControllerBase : Behaviour
{
    private AndroidPermissionsPlugin m_permissionsPlugin = null!;

    protected string? CurrentPermission => m_permissionsPlugin.CurrentPermission;

    protected override void OnCreate()
    {
        m_permissionsPlugin = Require<AndroidPermissionsPlugin>();
        this.Listen(m_permissionsPlugin.Reset, OnReset);
        this.Listen(m_permissionsPlugin.PreRequestPermission, e => OnPreRequestPermission(e.Permission));
        this.Listen(m_permissionsPlugin.PermissionDenied, e => OnPermissionDenied(e.Permission, !e.ShouldShowRequestPermissionRationale));
        this.Listen(m_permissionsPlugin.AllPermissionsGranted, OnAllPermissionsGranted);
    }

    protected override void OnStart()
    {
        var permissions = new AndroidPermissionsInitializer();
        OnInitializePermissions(permissions);
        m_permissionsPlugin.Initialize(permissions.RequiredPermissions);
    }

    protected void Continue() => m_permissionsPlugin.Continue();

    /// <summary>Adds the permissions that the game needs.</summary>
    protected abstract void OnInitializePermissions(AndroidPermissionsInitializer permissionsInitializer);

    /// <summary>Hides the explanation.</summary>
    protected abstract void OnReset();

    /// <summary>Explains why the game needs a permission. The system asks the player for it once <see cref="Continue"/> is called.</summary>
    protected abstract void OnPreRequestPermission(string permission);

    /// <param name="neverAskAgainWasChecked">Whether the player can grant it only in the system's settings now.</param>
    protected abstract void OnPermissionDenied(string permission, bool neverAskAgainWasChecked);

    protected abstract void OnAllPermissionsGranted();
}
