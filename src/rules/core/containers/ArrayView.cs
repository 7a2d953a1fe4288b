namespace Zorth;

public static class ArrayView
{
    /// <summary>Appends a part of an array to a list with one block copy; a part outside the array appends nothing and throws.</summary>
    public static void TransferSubArray<T>(List<T> destination, T[] source, int offset, int count) =>
        destination.AddRange(source.AsSpan(offset, count));
}
