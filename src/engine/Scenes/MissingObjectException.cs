namespace Zorth.Engine;

/// <summary>Thrown when code uses an object that has been destroyed.</summary>
public sealed class MissingObjectException(string name) : InvalidOperationException($"\"{name}\" was destroyed and can't be used any more");
