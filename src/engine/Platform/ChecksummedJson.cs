using System.Security.Cryptography;
using System.Text;
using System.Text.RegularExpressions;

namespace Zorth.Engine;

/// <summary>
/// Adds a checksum to the text of a JSON object, as its last property, and finds damaged texts by it. A text without a checksum in this form counts as
/// undamaged: it may come from an older game. To change a file by hand, take the checksum out.
/// </summary>
public static partial class ChecksummedJson
{
    public const string PropertyName = "Check";

    [GeneratedRegex(""",\n  "Check": "([0-9a-f]+)"\n}\s*$""", RegexOptions.RightToLeft)]
    private static partial Regex Check();

    /// <param name="text">A JSON object with at least one property.</param>
    public static string AddChecksum(string text)
    {
        var content = text[..text.LastIndexOf('}')].TrimEnd();
        return $"{content},\n  \"{PropertyName}\": \"{SumOf(content)}\"\n}}\n";
    }

    public static bool IsDamaged(string text) => Check().Match(text) is { Success: true } check && check.Groups[1].Value != SumOf(text[..check.Index]);

    private static string SumOf(string text) => Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(text)));
}
