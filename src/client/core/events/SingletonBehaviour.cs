using Zorth.Engine;

namespace Zorth;

/// <summary>A behaviour that exists once in its scene and ends with it. A later one takes the place of an earlier one.</summary>
public abstract class SingletonBehaviour<T> : Behaviour where T : SingletonBehaviour<T>
{
    /// <summary>The registered object, or null before one was made and after it was destroyed.</summary>
    public static T? Instance { get; private set; }

    protected override void OnCreate()
    {
        // An earlier one that is disabled is replaced on purpose, as the gunner of a sunken ship by that of the next ship.
        if (Instance.IsAlive() && Instance!.Enabled)
            Log.Warning($"Creating multiple instances of SingletonBehaviour<{typeof(T).FullName}>");
        Instance = (T)this;
    }

    protected override void OnDestroy()
    {
        if (ReferenceEquals(Instance, this))
            Instance = null;
    }
}
