using System.Text;

namespace Zorth.Engine;

/// <summary>
/// What is printed on the keys. <see cref="Key"/> names a place by the letter that an American keyboard has there; a French one has Z where that has W.
/// The window tells what the system knows; other letters are learnt from what is typed.
/// </summary>
public static class KeyNames
{
    private static readonly Dictionary<Key, string> s_names = [];

    /// <summary>Whose letter the system told: what is typed says nothing better.</summary>
    private static readonly HashSet<Key> s_told = [];

    public static event Action? Changed;

    public static bool IsLetter(Key key) => key is >= Key.A and <= Key.Z;

    public static string Of(Key key) => s_names.GetValueOrDefault(key) ?? key.ToString();

    /// <summary>The key that an American keyboard has for the letter printed on this one: shortcuts such as Ctrl with C go by letters, not by places.</summary>
    public static Key AmericanFor(Key key) => Of(key) is [>= 'A' and <= 'Z' and var letter] ? Key.A + (letter - 'A') : key;

    /// <summary>From the system.</summary>
    public static void Tell(Key key, char letter)
    {
        s_told.Add(key);
        Set(key, letter);
    }

    /// <summary>A press brought this character.</summary>
    internal static void Learn(Key key, char typed)
    {
        if (IsLetter(key) && !s_told.Contains(key))
            Set(key, typed);
    }

    /// <summary>Signs and letters with an accent may come from two presses.</summary>
    private static void Set(Key key, char letter)
    {
        var name = char.ToUpperInvariant(letter).ToString();
        if (!char.IsLetter(letter) || name.Normalize(NormalizationForm.FormD).Length > 1 || name == Of(key))
            return;
        s_names[key] = name;
        Changed?.Invoke();
    }

    internal static void Reset()
    {
        s_names.Clear();
        s_told.Clear();
    }
}
