using System.Numerics;
using System.Runtime.InteropServices;
using Raylib_cs;

namespace Zorth.Engine;

/// <summary>Shows a short text in a small window of its own, for errors that end the game.</summary>
public static unsafe class MessageWindow
{
    private const int Width = 820, Margin = 40, TitleSize = 34, TextSize = 22;
    private const float LineHeight = 1.45f;

    /// <summary>Flags of the system's message box.</summary>
    private const uint ErrorIcon = 0x10, InFront = 0x10000;

    /// <summary>Shows the window until the player closes it. Other keys and clicks are ignored, since they may have been meant for the game. Does nothing if no window can be opened.</summary>
    public static void Show(string title, string text)
    {
        Raylib.SetTraceLogLevel(TraceLogLevel.Warning);
        Raylib.SetConfigFlags(0);
        if (!GameWindow.TryOpen(Width, 320, title))
            return;
        Raylib.SetTargetFPS(30);
        var scale = GameWindow.Scaling.X;
        var (large, small) = (Load(FontWeight.Bold, (int)(TitleSize * scale), title), Load(FontWeight.Regular, (int)(TextSize * scale), text));
        var lines = Wrap(small, text);
        GameWindow.Place(((int)(Width * scale), (int)((2 * Margin + TitleSize * 2 + lines.Count * TextSize * LineHeight) * scale)));
        while (!Raylib.WindowShouldClose())
        {
            Raylib.BeginDrawing();
            Raylib.ClearBackground(new Color(14, 43, 66, 255));
            Raylib.BeginMode2D(new Camera2D(Vector2.Zero, Vector2.Zero, 0, scale));
            Raylib.DrawTextEx(large, title, new Vector2(Margin, Margin), TitleSize, 0, new Color(255, 186, 48, 255));
            for (var i = 0; i < lines.Count; i++)
                Raylib.DrawTextEx(small, lines[i], new Vector2(Margin, Margin + TitleSize * 2 + i * TextSize * LineHeight), TextSize, 0, new Color(250, 246, 232, 255));
            Raylib.EndMode2D();
            Raylib.EndDrawing();
        }
        Raylib.CloseWindow();
    }

    /// <summary>
    /// Tells an error where no window can be drawn: in the log and the terminal, and on Windows, whose players see neither, in the system's own box too.
    /// </summary>
    /// <param name="waits">Whether somebody is there to close the box.</param>
    public static void ShowUndrawn(string title, string text, bool waits)
    {
        Log.Error($"{title}: {text}");
        if (waits && OperatingSystem.IsWindows())
            _ = MessageBox(0, text, title, ErrorIcon | InFront);
    }

    private static Font Load(FontWeight weight, int size, string text)
    {
        int[] letters = [.. text.Append(' ').Distinct().Select(letter => (int)letter)];
        fixed (byte* data = Fonts.Get(weight).Data)
        fixed (int* first = letters)
        fixed (byte* kind = ".ttf\0"u8)
            return Raylib.LoadFontFromMemory((sbyte*)kind, data, Fonts.Get(weight).Data.Length, size, first, letters.Length);
    }

    /// <summary>Breaks a text into lines between words, and within words that are longer than a line.</summary>
    private static List<string> Wrap(Font font, string text)
    {
        var lines = new List<string> { "" };
        bool Fits(string line) => Raylib.MeasureTextEx(font, line, TextSize, 0).X <= Width - 2 * Margin;
        foreach (var word in text.Split(' '))
        {
            if (lines[^1].Length > 0 && !Fits(lines[^1] + " " + word))
                lines.Add("");
            lines[^1] += lines[^1].Length > 0 ? " " + word : word;
            while (!Fits(lines[^1]))
            {
                var end = lines[^1].Length - 1;
                while (end > 1 && !Fits(lines[^1][..end]))
                    end--;
                (lines[^1], var rest) = (lines[^1][..end], lines[^1][end..]);
                lines.Add(rest);
            }
        }
        return lines;
    }

    [DllImport("user32", EntryPoint = "MessageBoxW", CharSet = CharSet.Unicode)]
    private static extern int MessageBox(nint owner, string text, string title, uint flags);
}
