namespace Zorth.Client.Platform;

/// <summary>For platforms that need no permissions, such as a desktop: everything is granted.</summary>
public sealed class AndroidPermissionsNullImpl : IAndroidPermissions
{
    public void Initialize() { }

    public void Shutdown() { }

    public bool CheckPermission(string permission) => true;

    public bool ShouldShowRequestPermissionRationale(string permission) => false;

    public void RequestPermission(string permission, Action<bool> answered) => answered(true);

    public void OpenSettings() { }
}
