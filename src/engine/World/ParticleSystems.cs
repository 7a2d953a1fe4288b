namespace Zorth.Engine;

internal static class ParticleSystems
{
    public static void Step() { }
}
