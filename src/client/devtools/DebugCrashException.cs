namespace Zorth.Client.DevTools;

/// <summary>Thrown on purpose, to test how errors are reported.</summary>
public sealed class DebugCrashException : Exception;
