using System.Collections.Concurrent;

namespace Zorth.Engine;

/// <summary>Draws slow sprites, such as pictures of models and maps, on other threads. Until they are ready their place stays empty.</summary>
internal static class SlowSprites
{
    private readonly record struct Key(SpriteRecipe Recipe, int Width, int Height);

    // Small sprites are kept in memory, so that a screen full of items doesn't flicker when the atlas must be filled again.
    private const int MaxKeptBytes = 170 * 170 * 4, MaxKeptCount = 300;

    private static readonly SemaphoreSlim s_turns = new(Math.Clamp(Environment.ProcessorCount - 2, 1, 6));
    private static readonly ConcurrentDictionary<Key, byte[]?> s_done = new();
    private static readonly Dictionary<Key, byte[]?> s_kept = [];
    private static readonly HashSet<Key> s_asked = [];
    private static readonly List<Graphic> s_waiting = [];

    /// <summary>Increases whenever a sprite has become ready.</summary>
    public static int Version { get; private set; }

    /// <summary>Set to true when a requested sprite isn't ready; the drawing code resets and checks it.</summary>
    public static bool WasMissing { get; set; }

    public static bool IsBusy => s_asked.Count > 0;

    /// <summary>Returns the premultiplied pixels of a sprite, the top row first; null if they aren't ready yet.</summary>
    public static byte[]? GetPixels(SpriteRecipe recipe, int width, int height, Func<byte[]> paint)
    {
        // They aren't needed without a window.
        if (!Gpu.IsReady)
            return null;
        var key = new Key(recipe, width, height);
        if (s_kept.TryGetValue(key, out var pixels))
            return pixels;
        if (s_done.TryRemove(key, out pixels))
        {
            if (pixels is { Length: <= MaxKeptBytes } && s_kept.Count < MaxKeptCount)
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
            // Store an empty result, or it would be tried again in each frame.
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
