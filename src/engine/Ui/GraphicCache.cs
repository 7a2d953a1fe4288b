namespace Zorth.Engine;

/// <summary>The vertices of a graphic in the last frame, so that only changed ones are computed again.</summary>
internal sealed class GraphicCache
{
    public bool IsStale = true;

    // The shapes in the object's coordinates, and the conditions for which they were built.
    public Vertex[] Own = [];
    public int OwnCount;
    public float Scale;
    public Rect Area;
    public int Atlas;
    public int Version = -1;

    // The same shapes on the screen, clipped by the masks.
    public Vertex[] Seen = [];
    public int SeenCount;
    public Rect Clip;
    public float Opacity = -1;
}
