namespace Zorth.Engine;

/// <summary>Turns mouse, touches and lent fingers into events for what lies under them.</summary>
public static class Pointers
{
    internal static void Dispatch() { }

    internal static void Reset() { }
}
