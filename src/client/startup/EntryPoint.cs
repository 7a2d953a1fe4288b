using Zorth.Client.Platform;
using Zorth.Engine;

namespace Zorth.Client.Startup;

/// <summary>The first scene's one object: a desktop grants everything at once, so it only sets the quality and goes on.</summary>
public sealed class EntryPoint : Behaviour
{
    protected override void OnStart()
    {
        QualityOptions.Apply();
        AppController.LoadScene("Splashes");
    }
}
