using System.Collections.Concurrent;

namespace Zorth.Engine;

/// <summary>Pictures of models for sprites. Painting one takes a tenth of a second, so other threads do it; until then its place stays empty.</summary>
internal static class PaintedModels
{
    private static readonly SemaphoreSlim s_turns = new(Math.Clamp(Environment.ProcessorCount - 2, 1, 6));
    private static readonly ConcurrentDictionary<(string Name, int Size), byte[]?> s_done = new();
    private static readonly HashSet<(string Name, int Size)> s_asked = [];
    private static readonly List<Graphic> s_waiting = [];

    /// <summary>Goes up whenever a picture has become ready.</summary>
    public static int Version { get; private set; }

    /// <summary>Set when something was asked for that isn't ready; whoever draws looks at it.</summary>
    public static bool WasMissing { get; set; }

    public static bool IsBusy => s_asked.Count > 0;

    /// <summary>The premultiplied pixels, the top row first; null if there are none yet. Each picture is handed out once.</summary>
    public static byte[]? Take(string name, int size)
    {
        // Without a window nobody sees them.
        if (!Gpu.IsReady)
            return null;
        if (s_done.TryRemove((name, size), out var pixels))
            return pixels;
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
