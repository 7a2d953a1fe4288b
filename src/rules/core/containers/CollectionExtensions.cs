/*
 * Adds searches for exactly one match, resizing, trimming, shuffling, sorting and small tests to
 * collections and values. The list searches share FindOne, which returns an index so that each
 * caller decides what no match means; the dictionary search runs its own loop, as a dictionary has
 * no index. The random helpers draw from the shared Chance.Dice. Resizing, trimming and shuffling
 * change the collection in place, while SortedValues returns a new array and Enumerate a lazy
 * sequence.
 */
using System.Runtime.InteropServices;
using Zorth.Engine;

namespace Zorth;

public static partial class Extensions
{
    private const string NoneFound = "no element found";
    private const string ManyFound = "more than one element found";

    /// <summary>The one element that the test holds for; throws <see cref="FindSingleException"/> for none and for several.</summary>
    public static T Single<T>(this IReadOnlyList<T> list, Func<T, bool> pred)
    {
        var at = FindOne(list, pred);
        return at >= 0 ? list[at] : throw new FindSingleException(NoneFound);
    }

    /// <summary>As <see cref="Single{T}"/>, but nothing when there is none.</summary>
    public static T? SingleOrDefault<T>(this IReadOnlyList<T> list, Func<T, bool> pred)
    {
        var at = FindOne(list, pred);
        // For a value type the default is an ordinary value, such as 0 for int, so the result
        // alone does not tell no match from a match with that value.
        return at >= 0 ? list[at] : default;
    }

    /// <summary>
    /// Gives the index of the only match, or -1 for none. It reads on after the first match, since
    /// only the rest of the list can show a second: matches at 1 and 4 throw at 4.
    /// </summary>
    private static int FindOne<T>(IReadOnlyList<T> list, Func<T, bool> pred)
    {
        var found = -1;
        for (var i = 0; i < list.Count; i++)
        {
            if (!pred(list[i]))
                continue;
            if (found >= 0)
                throw new FindSingleException(ManyFound);
            found = i;
        }
        return found;
    }

    public static KeyValuePair<TKey, TValue> Single<TKey, TValue>(this Dictionary<TKey, TValue> dict, Func<KeyValuePair<TKey, TValue>, bool> pred) where TKey : notnull
    {
        // Nullable, because a default entry, such as key 0 with value 0, could also be a real
        // match.
        KeyValuePair<TKey, TValue>? found = null;
        foreach (var entry in dict)
        {
            if (!pred(entry))
                continue;
            if (found != null)
                throw new FindSingleException(ManyFound);
            found = entry;
        }
        return found ?? throw new FindSingleException(NoneFound);
    }

    /// <summary>The last element.</summary>
    public static T Back<T>(this List<T> xs) => xs[xs.Count - 1];

    public static bool Empty<T>(this List<T> xs) => xs.Count == 0;

    /// <summary>Cuts the list, or fills it up with copies of c.</summary>
    public static void Resize<T>(this List<T> list, int sz, T c)
    {
        // A negative size also takes this branch, and RemoveRange throws.
        if (sz < list.Count)
        {
            list.RemoveRange(sz, list.Count - sz);
            return;
        }
        // Growing once here spares repeated growth in the loop. With a reference type, the added
        // places all hold the same object.
        list.EnsureCapacity(sz);
        while (list.Count < sz)
            list.Add(c);
    }

    /// <summary>Keeps the first elements.</summary>
    public static void Truncate<T>(this List<T> xs, int maxLength)
    {
        if (xs.Count > maxLength)
            xs.RemoveRange(maxLength, xs.Count - maxLength);
    }

    /// <summary>Keeps the last elements.</summary>
    public static void TruncateFront<T>(this List<T> xs, int maxLength)
    {
        // With 5 elements and a maximum of 3, the first 2 go and the others move down to index 0.
        if (xs.Count > maxLength)
            xs.RemoveRange(0, xs.Count - maxLength);
    }

    /// <summary>
    /// The span covers the list's own storage, so the swaps reach the list without a copy.
    /// </summary>
    public static void Shuffle<T>(this List<T> arr) => Chance.Dice.Shuffle(CollectionsMarshal.AsSpan(arr));

    public static void Shuffle<T>(this T[] arr) => Chance.Dice.Shuffle(arr);

    /// <summary>
    /// An empty array has no element to give, so this throws.
    /// </summary>
    public static T RandomElement<T>(this T[] arr) => arr[Chance.Dice.Next(arr.Length)];

    public static TValue[] SortedValues<TKey, TValue>(this Dictionary<TKey, TValue> dict, Comparison<TValue> comp) where TKey : notnull
    {
        var values = new TValue[dict.Count];
        dict.Values.CopyTo(values, 0);
        // Array.Sort is not stable: values that compare as equal may come out in any order.
        Array.Sort(values, comp);
        return values;
    }

    /// <summary>The elements, each with its index.</summary>
    public static IEnumerable<Pair<int, T>> Enumerate<T>(this IEnumerable<T> xs)
    {
        // The count belongs to one enumeration, so going through the result again starts at 0 and
        // reads the source again.
        var i = 0;
        foreach (var x in xs)
            yield return Pair.Make(i++, x);
    }

    /// <summary>
    /// False when no others are given. Default equality is used, so for floats NaN is found among
    /// others that hold NaN.
    /// </summary>
    public static bool In<T>(this T value, params ReadOnlySpan<T> others) where T : struct
    {
        foreach (var other in others)
        {
            if (EqualityComparer<T>.Default.Equals(other, value))
                return true;
        }
        return false;
    }

    public static bool NotIn<T>(this T value, params ReadOnlySpan<T> others) where T : struct => !value.In(others);
}
