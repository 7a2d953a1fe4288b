namespace Zorth.Client.Battle.SeaEffects;

/// <summary>A pool for the lists of trails, so that shells don't allocate new ones.</summary>
internal static class CannonTrailPool
{
    private static readonly Stack<CannonTrailData> s_free = [];

    public static void Reserve(int count)
    {
        for (var i = 0; i < count; i++)
            s_free.Push(new CannonTrailData());
    }

    public static CannonTrailData Alloc() => s_free.TryPop(out var data) ? data : new CannonTrailData();

    public static void Release(CannonTrailData data)
    {
        data.Init();
        s_free.Push(data);
    }

    public static void Clear() => s_free.Clear();
}
