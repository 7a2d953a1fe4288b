namespace Zorth;

public static partial class Extensions
{
    public static string RemoveSuffix(this string str, string suffix) =>
        str.EndsWith(suffix, StringComparison.Ordinal) ? str[..^suffix.Length] : str;

    /// <summary>The length in Unicode characters: a surrogate pair counts as one.</summary>
    public static int CodePointLength(this string s)
    {
        var count = 0;
        for (var i = 0; i < s.Length; i++, count++)
        {
            if (char.IsHighSurrogate(s[i]))
                i++;
        }
        return count;
    }
}
