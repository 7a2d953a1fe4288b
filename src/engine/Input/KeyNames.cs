using System.Text;

namespace Zorth.Engine;

/// <summary>
/// What is printed on the keys. <see cref="Key"/> names a place by the letter that an American keyboard has there; a French one has Z where that has W.
/// The window tells what the system knows; what is typed corrects that, also when the player changes to another layout.
/// </summary>
public static class KeyNames
{
    private static readonly Dictionary<Key, string> s_names = [];

    public static event Action? Changed;

    public static bool IsLetter(Key key) => key is >= Key.A and <= Key.Z;

    public static string Of(Key key) => s_names.GetValueOrDefault(key) ?? key.ToString();

    /// <summary>The key that an American keyboard has for the letter printed on this one: shortcuts such as Ctrl with C go by letters, not by places.</summary>
    public static Key AmericanFor(Key key) => Of(key) is [>= 'A' and <= 'Z' and var letter] ? Key.A + (letter - 'A') : key;

    /// <summary>The system says it, or a press brought this character. Signs and letters with an accent may come from two presses, and tell nothing.</summary>
    public static void Tell(Key key, char letter)
    {
        var name = char.ToUpperInvariant(letter).ToString();
        if (!IsLetter(key) || !char.IsLetter(letter) || name.Normalize(NormalizationForm.FormD).Length > 1 || name == Of(key))
            return;
        s_names[key] = name;
        Changed?.Invoke();
    }

    internal static void Reset() => s_names.Clear();
}
