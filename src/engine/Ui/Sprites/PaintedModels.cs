using System.Collections.Concurrent;

namespace Zorth.Engine;

/// <summary>Pictures of models for sprites. Painting one takes a tenth of a second, so other threads do it; until then its place stays empty.</summary>
internal static class PaintedModels
{
    private static readonly SemaphoreSlim s_turns = new(Math.Clamp(Environment.ProcessorCount - 2, 1, 6));
    private static readonly ConcurrentDictionary<(string Name, int Size), byte[]?> s_done = new();
    private static readonly HashSet<(string Name, int Size)> s_asked = [];

    // Small ones are kept for when the atlas has to be filled anew: a screen full of items must not blink.
    private const int LargestKept = 160, MostKept = 300;
    private static readonly Dictionary<(string Name, int Size), byte[]?> s_kept = [];
    private static readonly List<Graphic> s_waiting = [];

    /// <summary>Goes up whenever a picture has become ready.</summary>
    public static int Version { get; private set; }

    /// <summary>Set when something was asked for that isn't ready; whoever draws looks at it.</summary>
    public static bool WasMissing { get; set; }

    public static bool IsBusy => s_asked.Count > 0;

    /// <summary>The premultiplied pixels, the top row first; null if there are none yet.</summary>
    public static byte[]? Take(string name, int size)
    {
        // Without a window nobody sees them.
        if (!Gpu.IsReady)
            return null;
        if (s_kept.TryGetValue((name, size), out var pixels))
            return pixels;
        if (s_done.TryRemove((name, size), out pixels))
        {
            if (size <= LargestKept && s_kept.Count < MostKept)
                s_kept[(name, size)] = pixels;
            return pixels;
        }
        WasMissing = true;
        if (s_asked.Add((name, size)))
            Task.Run(() => Paint(name, size));
        return null;
    }

    private static void Paint(string name, int size)
    {
        s_turns.Wait();
        try
        {
            s_done[(name, size)] = ModelPictures.Paint(name, size);
        }
        catch (Exception e)
        {
            Log.Exception(e, $"The picture of {name}");
            s_done[(name, size)] = null;
        }
        finally
        {
            s_turns.Release();
        }
        MainThread.Post(() =>
        {
            s_asked.Remove((name, size));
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
