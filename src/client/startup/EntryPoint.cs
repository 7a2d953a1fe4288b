using System.Collections;
using Zorth.Client.Platform;
using Zorth.Engine;

namespace Zorth.Client.Startup;

/// <summary>Begins the game: sets the quality, waits for the permissions that the platform asks the player for, and goes on to the splash.</summary>
public sealed class EntryPoint : Behaviour
{
    protected override void OnStart()
    {
        QualityOptions.Apply();
        StartRoutine(Enter());
    }

    private static IEnumerator Enter()
    {
        Log.Info("Requesting Android permissions");
        while (!AndroidPermissionsControllerImpl.AndroidPermissionGranted)
            yield return null;
        Log.Info("Android permissions granted!");
        AppController.LoadScene("Splashes");
    }
}
