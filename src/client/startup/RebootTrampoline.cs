using System.Collections;
using Zorth.Engine;

namespace Zorth.Client.Startup;

/// <summary>The scene between two starts: it ends the start-up object and goes back to the splash.</summary>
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
