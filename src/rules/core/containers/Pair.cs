/*
 * Joins two values into one read-only value, ordered by its left part first; Pair.Make lets the
 * compiler infer both types.
 */
namespace Zorth;

/// <summary>Two values that are compared, hashed and written together.</summary>
public readonly record struct Pair<TLeft, TRight>(TLeft Left, TRight Right) : IComparable<Pair<TLeft, TRight>>
{
    public int CompareTo(Pair<TLeft, TRight> other)
    {
        // Right decides only on a tie: (1, 9) comes before (2, 0), and (1, 2) before (1, 3).
        var left = Comparer<TLeft>.Default.Compare(Left, other.Left);
        return left != 0 ? left : Comparer<TRight>.Default.Compare(Right, other.Right);
    }

    public override string ToString() => FormattableString.Invariant($"({Left}, {Right})");
}

public static class Pair
{
    public static Pair<TLeft, TRight> Make<TLeft, TRight>(TLeft left, TRight right) => new(left, right);
}
