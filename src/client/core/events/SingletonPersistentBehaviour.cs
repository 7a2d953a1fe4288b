using Zorth.Engine;

namespace Zorth;

/// <summary>A behaviour that is made once for the whole run and survives scene changes. Later copies remove themselves.</summary>
public abstract class SingletonPersistentBehaviour<T> : Behaviour where T : SingletonPersistentBehaviour<T>
{
    /// <summary>The registered object, or null before one was made and after it was destroyed.</summary>
    public static T? Instance { get; private set; }

    protected override void OnCreate() => AwakeBase();

    /// <summary>Registers the object. A class with an OnCreate of its own calls this first and stops when it returns false: the object is a duplicate and is being destroyed.</summary>
    protected bool AwakeBase()
    {
        if (!Instance.IsAlive())
        {
            Instance = (T)this;
            Object.KeepAcrossScenes();
            return true;
        }
        if (Instance.Object == Object)
            Log.Error("Two same SingletonPersistentBehaviour in same gameobject");
        Object.Destroy();
        return false;
    }

    protected override void OnDestroy()
    {
        if (ReferenceEquals(Instance, this))
            Instance = null;
    }
}
