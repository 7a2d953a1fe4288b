namespace Zorth.Engine;

/// <summary>What a graphic looked like in the last picture, so that only what changed is worked out again.</summary>
internal sealed class GraphicCache
{
    public bool IsStale = true;

    // The shapes in the object's own space, and what they were built for.
    public Vertex[] Own = [];
    public int OwnCount;
    public float Scale;
    public Rect Area;
    public int Atlas;
    public int Version = -1;

    // The same on the screen, cut at the masks.
    public Vertex[] Seen = [];
    public int SeenCount;
    public Rect Clip;
    public float Opacity = -1;
}
