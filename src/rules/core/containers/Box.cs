namespace Zorth;

/// <summary>One value that several owners share and change.</summary>
public sealed class Box<T>(T value = default) where T : struct
{
    public T Value = value;

    public override string ToString() => Value.ToString() ?? "";
}

public static class Box
{
    public static Box<T> From<T>(T value) where T : struct => new(value);
}
