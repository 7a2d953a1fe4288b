namespace Zorth;

/// <summary>Exactly one element was expected, and there was none or more than one.</summary>
public sealed class FindSingleException : Exception
{
    public FindSingleException() { }

    public FindSingleException(string message) : base(message) { }

    public FindSingleException(string message, Exception inner) : base(message, inner) { }
}
