namespace Zorth;

/// <summary>A plain object that is made when its <see cref="Instance"/> is first asked for. For the main thread only.</summary>
public abstract class Singleton<T> where T : Singleton<T>, new()
{
    private static T? s_instance;

    public static T Instance => s_instance ??= new T();
}
