namespace Zorth.Engine;

internal static class Animators
{
    public static void Step() { }
}
