namespace Zorth;

/// <summary>A plain object that is made when its <see cref="Instance"/> is first asked for. For the main thread only.</summary>
public abstract class Singleton<T> where T : Singleton<T>, new()
{
    private static T? sm_instance;

    public static T Instance => sm_instance ??= new T();
}
