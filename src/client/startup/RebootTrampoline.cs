using System.Collections;
using Zorth.Engine;

namespace Zorth.Client.Startup;

/// <summary>Restarts the game: this scene, in which nothing else is left, destroys the start-up object and loads the splash screen.</summary>
public sealed class RebootTrampoline : Behaviour
{
    protected override void OnStart() => StartRoutine(Reboot());

    private static IEnumerator Reboot()
    {
        Bootstrap.Instance?.Object.Destroy();
        yield return null;
        AppController.LoadScene("Splashes");
    }
}
