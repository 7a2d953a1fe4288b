using System.Security.Cryptography;
using System.Text;
using System.Text.RegularExpressions;

namespace Zorth.Engine;

/// <summary>
/// A JSON object that ends with a check value over all that stands before it, so that a damaged file is known. One without it is from an older
/// game, which also writes it in another form or place. Whoever changes a file by hand takes it out.
/// </summary>
public static partial class ChecksummedJson
{
    public const string PropertyName = "Check";

    [GeneratedRegex(""",\n  "Check": "([0-9a-f]+)"\n}\s*$""", RegexOptions.RightToLeft)]
    private static partial Regex Check();

    /// <param name="text">An object with something in it.</param>
    public static string AddChecksum(string text)
    {
        var content = text[..text.LastIndexOf('}')].TrimEnd();
        return $"{content},\n  \"{PropertyName}\": \"{SumOf(content)}\"\n}}\n";
    }

    public static bool IsDamaged(string text) => Check().Match(text) is { Success: true } check && check.Groups[1].Value != SumOf(text[..check.Index]);

    private static string SumOf(string text) => Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(text)));
}
