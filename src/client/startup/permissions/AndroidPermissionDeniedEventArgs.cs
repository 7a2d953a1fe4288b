namespace Zorth.Client.Startup;

public sealed class AndroidPermissionDeniedEventArgs(string permission, bool shouldShowRequestPermissionRationale) : AndroidPermissionEventArgs(permission)
{
    /// <summary>The system would ask the player again; false once they have told it never to.</summary>
    public bool ShouldShowRequestPermissionRationale => shouldShowRequestPermissionRationale;
}
