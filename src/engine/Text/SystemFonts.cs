/*
 * Looks a character up in installed font files, in order of rank, and stops at the first file that
 * has a glyph for it. A file is opened only when a search reaches it. The file list, the opened
 * fonts and the answers are static and kept, so each is worked out once. Find holds the lock for
 * the whole search; Open and ListFiles change or feed that shared state and rely on being called
 * under it.
 */
namespace Zorth.Engine;

/// <summary>Finds fonts of the system for characters that the game's fonts lack.</summary>
internal static class SystemFonts
{
    // Plain fonts with many characters are preferred.
    private static readonly string[] s_preferred = ["NotoSans-Regular", "DejaVuSans", "arialuni", "Arial Unicode", "segoeui", "seguisym", "seguiemj", "msgothic", "msyh", "malgun", "NotoSans",
        "Droid", "wqy", "Arial", "Apple Symbols"];

    private static readonly Lock s_lock = new();
    /// <summary>
    /// A stored null is an answer too: no listed font has the character, so it isn't searched for
    /// again.
    /// </summary>
    private static readonly Dictionary<int, (FontFile Font, int Glyph)?> s_known = [];
    /// <summary>
    /// Null marks a file that couldn't be read as a font, which keeps it from being tried again.
    /// </summary>
    private static readonly Dictionary<string, FontFile?> s_open = [];
    private static string[]? s_files;

    public static (FontFile Font, int Glyph)? Find(int character)
    {
        lock (s_lock)
        {
            if (s_known.TryGetValue(character, out var known))
                return known;
            foreach (var file in s_files ??= ListFiles())
            {
                // Glyph 0 counts as missing, so the search goes on to the next file.
                if (Open(file) is { } font && font.Glyph(character) is > 0 and var glyph)
                    return s_known[character] = (font, glyph);
            }
            return s_known[character] = null;
        }
    }

    private static FontFile? Open(string file)
    {
        if (s_open.TryGetValue(file, out var font))
            return font;
        try { font = new FontFile(File.ReadAllBytes(file), Path.GetFileNameWithoutExtension(file)); }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException or FormatException or ArgumentException or IndexOutOfRangeException) { font = null; }
        return s_open[file] = font;
    }

    private static string[] ListFiles()
    {
        var home = Environment.GetFolderPath(Environment.SpecialFolder.UserProfile);
        string[] folders =
        [
            Environment.GetFolderPath(Environment.SpecialFolder.Fonts), "/usr/share/fonts", "/usr/local/share/fonts", "/Library/Fonts", "/System/Library/Fonts",
            Path.Combine(home, ".fonts"), Path.Combine(home, ".local/share/fonts"),
        ];
        var options = new EnumerationOptions { RecurseSubdirectories = true, IgnoreInaccessible = true, MaxRecursionDepth = 4 };
        int Rank(string file)
        {
            var name = Path.GetFileName(file);
            var rank = Array.FindIndex(s_preferred, liked => name.StartsWith(liked, StringComparison.OrdinalIgnoreCase));
            // Doubling leaves room for a plain face before its bold or slanted one: DejaVuSans.ttf
            // gets 2, DejaVuSans-Bold.ttf 3, and an unlisted font 30 or 31.
            return (rank < 0 ? s_preferred.Length : rank) * 2 + (name.Contains("Bold") || name.Contains("Italic") || name.Contains("Oblique") ? 1 : 0);
        }
        // Only some fonts are searched: reading all of them for one rare character would take too long.
        return [.. folders.Where(Directory.Exists).Distinct().SelectMany(f => Directory.EnumerateFiles(f, "*.tt?", options)).OrderBy(Rank).ThenBy(f => f, StringComparer.Ordinal).Take(24)];
    }
}
