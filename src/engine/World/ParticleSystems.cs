namespace Zorth.Engine;

internal static class ParticleSystems
{
    public static readonly List<Particles> All = [];

    public static void Step()
    {
        // A particle that hits something may end its own system, which removes it from this list.
        for (var i = All.Count - 1; i >= 0; i--)
        {
            if (i < All.Count)
                All[i].Step();
        }
    }
}
