using System.Collections;
using Zorth.Client.Platform;
using Zorth.Engine;

namespace Zorth.Client.Startup;

/// <summary>Begins the game: sets the quality, waits for the permissions that a phone's player has to grant, and goes on to the splash.</summary>
public sealed class EntryPoint : Behaviour
{
    /// <summary>The template of the question; it names the permissions.</summary>
    [Bound] private string m_permissions = "Permissions";

    protected override void OnStart()
    {
        QualityOptions.Apply();
        StartRoutine(Enter());
    }

    private IEnumerator Enter()
    {
        // A desktop has nobody to ask, and loses no time over the question either.
        if (AndroidPermissionsPlugin.System is not AndroidPermissionsNullImpl)
        {
            Log.Info("Requesting Android permissions");
            Content.Load<SceneObject>(m_permissions)!.Copy();
            while (!AndroidPermissionsControllerImpl.AndroidPermissionGranted)
                yield return null;
            Log.Info("Android permissions granted!");
        }
        AppController.LoadScene("Splashes");
    }
}
