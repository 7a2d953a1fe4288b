using System.Collections;
using Zorth.Client.Platform;
using Zorth.Engine;

namespace Zorth.Client.Startup;

/// <summary>Runs first: sets the graphics quality, on phones waits until the player has granted the permissions, and then loads the splash screen.</summary>
public sealed class EntryPoint : Behaviour
{
    /// <summary>The template of the dialog that asks for the permissions; it also lists them.</summary>
    [Bound] private string m_permissions = "Permissions";

    protected override void OnStart()
    {
        QualityOptions.Apply();
        StartRoutine(Enter());
    }

    private IEnumerator Enter()
    {
        // A desktop asks for no permissions, so the dialog isn't even loaded.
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
