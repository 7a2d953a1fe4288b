using System.Runtime.InteropServices;

namespace Zorth.Engine;

/// <summary>Asks the system for the letters on its keyboard and passes them to <see cref="KeyNames"/>. Does nothing on systems that can't be asked.</summary>
internal static unsafe class KeyboardLayout
{
    /// <summary>The rows of letter keys, each with the scan code of its first key.</summary>
    private static readonly (int First, string Letters)[] s_rows = [(0x10, "QWERTYUIOP"), (0x1E, "ASDFGHJKL"), (0x2C, "ZXCVBNM")];

    /// <summary>What an X server adds to scan codes.</summary>
    private const int XOffset = 8;

    private const int XCoreKeyboard = 0x100;

    public static void ReadLetters()
    {
        if (OperatingSystem.IsWindows())
            TellEach((_, code) => (char)MapVirtualKey(MapVirtualKey((uint)code, 3), 2));
        else if (OperatingSystem.IsLinux())
            AskX();
        else if (OperatingSystem.IsMacOS())
            AskMac();
    }

    private static void TellEach(Func<char, int, char> nameOf)
    {
        foreach (var (first, letters) in s_rows)
        {
            for (var i = 0; i < letters.Length; i++)
            {
                if (nameOf(letters[i], first + i) is var name && char.IsLetter(name))
                    KeyNames.SetLetter(Key.A + (letters[i] - 'A'), name);
            }
        }
    }

    private static void AskMac()
    {
        using var keyboard = MacKeyboard.Open();
        if (keyboard != null)
            TellEach((letter, _) => keyboard.Find(letter));
    }

    private static void AskX()
    {
        using var server = XConnection.Open();
        if (server == null)
            return;
        // The first byte is the number of the layout in use.
        var state = stackalloc byte[32];
        _ = ((delegate* unmanaged<nint, uint, byte*, int>)server.Find("XkbGetState"))(server.Display, XCoreKeyboard, state);
        var ask = (delegate* unmanaged<nint, uint, int, int, nuint>)server.Find("XkbKeycodeToKeysym");
        var layout = state[0];
        TellEach((_, code) => LetterOf((uint)ask(server.Display, (uint)(code + XOffset), layout, 0)));
    }

    /// <summary>The character of an X key symbol: Latin letters have their own number, most others their Unicode number with a mark above it.</summary>
    private static char LetterOf(uint symbol) => symbol < 0x100 ? (char)symbol : symbol >> 24 == 1 && symbol << 8 >> 8 <= char.MaxValue ? (char)symbol : '\0';

    [DllImport("user32", EntryPoint = "MapVirtualKeyW")]
    private static extern uint MapVirtualKey(uint code, uint kind);
}
