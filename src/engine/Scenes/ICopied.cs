namespace Zorth.Engine;

/// <summary>A value in a bound field that makes its own copy when its object is copied.</summary>
public interface ICopied
{
    object Copy(Func<object?, object?> map);
}
