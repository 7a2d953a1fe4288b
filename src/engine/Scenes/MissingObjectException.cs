namespace Zorth.Engine;

/// <summary>Somebody used an object after it was destroyed.</summary>
public sealed class MissingObjectException(string name) : InvalidOperationException($"\"{name}\" was destroyed and can't be used any more");
