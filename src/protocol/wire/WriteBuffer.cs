namespace Zorth.Proto;

/// <summary>Keeps one buffer a thread, so writing a message allocates nothing but its result.</summary>
internal static class WriteBuffer
{
    private const int FirstSize = 4096;
    private const int LargestKept = 1 << 20;

    [ThreadStatic]
    private static byte[]? s_spare;

    public static byte[] Take()
    {
        var buffer = s_spare ?? new byte[FirstSize];
        s_spare = null;
        return buffer;
    }

    public static void Return(byte[] buffer)
    {
        if (buffer.Length <= LargestKept)
            s_spare = buffer;
    }
}
