using System.Text;

namespace Zorth.Engine;

/// <summary>
/// The letters that are printed on the player's keys. <see cref="Key"/> names each key as on an American keyboard; a French one, for example, has Z where that
/// has W. The letters come from the system if it can be asked, and from what the player types, so that a change of the layout is noticed.
/// </summary>
public static class KeyNames
{
    private static readonly Dictionary<Key, string> s_names = [];

    public static event Action? Changed;

    public static bool IsLetter(Key key) => key is >= Key.A and <= Key.Z;

    /// <summary>The text that is printed on a key.</summary>
    public static string Of(Key key) => s_names.GetValueOrDefault(key) ?? key.ToString();

    /// <summary>The key with the same letter on an American keyboard. For shortcuts such as Ctrl with C, which follow the printed letters and not the positions.</summary>
    public static Key ToAmericanKey(Key key) => Of(key) is [>= 'A' and <= 'Z' and var letter] ? Key.A + (letter - 'A') : key;

    /// <summary>Sets the letter of a key, from the system or from a typed character. Other characters and letters with accents are ignored, since they may take two presses.</summary>
    public static void SetLetter(Key key, char letter)
    {
        var name = char.ToUpperInvariant(letter).ToString();
        if (!IsLetter(key) || !char.IsLetter(letter) || name.Normalize(NormalizationForm.FormD).Length > 1 || name == Of(key))
            return;
        s_names[key] = name;
        Changed?.Invoke();
    }

    internal static void Reset() => s_names.Clear();
}
