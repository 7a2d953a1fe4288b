namespace Zorth;

/// <summary>Thrown by searches for exactly one element that find none or several.</summary>
public sealed class FindSingleException : Exception
{
    public FindSingleException() { }

    public FindSingleException(string message) : base(message) { }

    public FindSingleException(string message, Exception inner) : base(message, inner) { }
}
