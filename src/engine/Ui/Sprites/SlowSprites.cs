using System.Collections.Concurrent;

namespace Zorth.Engine;

/// <summary>Sprites that take more than a moment to draw, such as pictures of models and charts: other threads do it; until then their place stays empty.</summary>
internal static class SlowSprites
{
    private readonly record struct Key(SpriteRecipe Recipe, int Width, int Height);

    // Small ones are kept for when the atlas has to be filled anew: a screen full of items must not blink.
    private const int LargestKept = 170 * 170 * 4, MostKept = 300;

    private static readonly SemaphoreSlim s_turns = new(Math.Clamp(Environment.ProcessorCount - 2, 1, 6));
    private static readonly ConcurrentDictionary<Key, byte[]?> s_done = new();
    private static readonly Dictionary<Key, byte[]?> s_kept = [];
    private static readonly HashSet<Key> s_asked = [];
    private static readonly List<Graphic> s_waiting = [];

    /// <summary>Goes up whenever one has become ready.</summary>
    public static int Version { get; private set; }

    /// <summary>Set when something was asked for that isn't ready; whoever draws looks at it.</summary>
    public static bool WasMissing { get; set; }

    public static bool IsBusy => s_asked.Count > 0;

    /// <summary>The premultiplied pixels, the top row first; null if there are none yet.</summary>
    public static byte[]? Take(SpriteRecipe recipe, int width, int height, Func<byte[]> paint)
    {
        // Without a window nobody sees them.
        if (!Gpu.IsReady)
            return null;
        var key = new Key(recipe, width, height);
        if (s_kept.TryGetValue(key, out var pixels))
            return pixels;
        if (s_done.TryRemove(key, out pixels))
        {
            if (pixels is { Length: <= LargestKept } && s_kept.Count < MostKept)
                s_kept[key] = pixels;
            return pixels;
        }
        WasMissing = true;
        if (s_asked.Add(key))
            Task.Run(() => Paint(key, paint));
        return null;
    }

    private static void Paint(Key key, Func<byte[]> paint)
    {
        s_turns.Wait();
        try
        {
            s_done[key] = paint();
        }
        catch (Exception e)
        {
            Log.Exception(e, "A sprite");
            // Something must stand there, or it would be tried for ever.
            s_done[key] = [];
        }
        finally
        {
            s_turns.Release();
        }
        MainThread.Post(() =>
        {
            s_asked.Remove(key);
            Version++;
            foreach (var graphic in s_waiting)
                graphic.Redraw();
            s_waiting.Clear();
        });
    }

    public static void Wait(Graphic graphic)
    {
        if (!s_waiting.Contains(graphic))
            s_waiting.Add(graphic);
    }
}
