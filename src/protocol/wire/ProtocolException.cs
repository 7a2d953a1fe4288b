namespace Zorth.Proto;

/// <summary>A body that breaks the wire format, or a value that has no form on the wire.</summary>
public sealed class ProtocolException(string message) : Exception(message);
