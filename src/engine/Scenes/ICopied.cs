namespace Zorth.Engine;

/// <summary>A value in a bound field that makes its own copy, with references mapped into the copied subtree.</summary>
public interface ICopied
{
    object Copy(Func<object?, object?> map);
}
