namespace Zorth.Client.Startup;

public sealed class AndroidPermissionDeniedEventArgs(string permission, bool shouldShowRequestPermissionRationale) : AndroidPermissionEventArgs(permission)
{
    /// <summary>Whether the system would ask the player again; false once the player has refused that.</summary>
    public bool ShouldShowRequestPermissionRationale => shouldShowRequestPermissionRationale;
}
