namespace Zorth.Platform;

/// <summary>A desktop asks for no permissions: start-up never waits for any.</summary>
public static class AndroidPermissionsControllerImpl
{
    public static bool AndroidPermissionGranted => true;
}
