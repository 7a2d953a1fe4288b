namespace Zorth.Client.DevTools;

/// <summary>Thrown on purpose, to see where errors go.</summary>
public sealed class DebugCrashException : Exception;
