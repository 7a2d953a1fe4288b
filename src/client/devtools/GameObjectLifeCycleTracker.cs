using Zorth.Engine;

namespace Zorth.Client.DevTools;

/// <summary>Logs when its object is created, enabled, disabled and destroyed.</summary>
public sealed class GameObjectLifeCycleTracker : Behaviour
{
    protected override void OnCreate() => Log.Info($"AWAKE {Object.Name}");

    protected override void OnEnable() => Log.Info($"ENABLE {Object.Name}");

    protected override void OnDisable() => Log.Info($"DISABLE {Object.Name}");

    protected override void OnDestroy() => Log.Info($"DESTROY {Object.Name}");
}
