using System.Globalization;
using System.Numerics;
using Zorth.Client.Battle.Hud;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Practice;

namespace Zorth.Scenes;

/// <summary>
/// --clicks opens the first lesson, writes where its gear is, and fails if the system's mouse misses it there, if full screen doesn't fill the monitor, or if
/// the window doesn't have its old size again after that. Each line "click X Y" asks for one click, at these shares of the picture's width and height from its
/// upper left corner; .ci/clicks answers.
/// </summary>
internal static class ClickCheck
{
    /// <summary>The frames that the gear must have been uncovered and in its place, and those in which a click must have opened the dialog. A slow machine's take longer.</summary>
    private const int CalmFrames = 60, AnswerFrames = 60;

    /// <summary>The frames after which a click counts as lost.</summary>
    private const int LostFrames = 600;

    private const int Attempts = 3;

    public static int Run((int, int)? size)
    {
        Preferences.Open(null);
        using var window = new GameWindow("Gullwake", size);
        using var game = new Game.Game(new PracticeServer(new PracticeOptions { AcceptsOtherProcesses = false }));
        (string When, Action Begin)[] cases =
        [
            ("in a new window", () => { }),
            ("in full screen", () => window.FullScreen = true),
            ("back in the window, at half resolution", () => (window.FullScreen, window.DrawScale) = (false, 0.5f)),
        ];
        var sizes = new List<Vector2>();
        foreach (var (when, begin) in cases)
        {
            begin();
            var missed = "";
            var attempt = 0;
            while (attempt < Attempts && !IsHit(window, out missed))
                attempt++;
            Console.WriteLine($"{(attempt < Attempts ? "The mouse hits the gear" : "The mouse MISSES the gear")} {when}, {Device.ScreenWidth} x {Device.ScreenHeight}{missed}");
            if (attempt == Attempts)
                return 1;
            sizes.Add(new Vector2(Device.ScreenWidth, Device.ScreenHeight) / window.DrawScale);
        }
        // Half the resolution rounds down.
        if (sizes[1] == GameWindow.MonitorSize && Vector2.Distance(sizes[2], sizes[0]) < 2)
            return 0;
        Console.WriteLine($"Full screen FAILS: the window had {sizes[0]}, then {sizes[1]} on a monitor of {GameWindow.MonitorSize}, and after it {sizes[2]}");
        return 1;
    }

    /// <summary>Asks for one click and returns whether it has opened the gear's dialog.</summary>
    private static bool IsHit(GameWindow window, out string missed)
    {
        var (place, calm) = (Vector2.Zero, 0);
        while (calm < CalmFrames)
        {
            // The last attempt's click may come only now.
            if (DialogManager.Instance?.TopMostDialog != null)
                DialogManager.Instance.PopAllDialogs();
            window.Step();
            var gear = Engine.Scenes.FindOne<BattleMenuButton>()?.Object;
            var now = gear != null && Pointers.IsAtHand(gear) ? Pointers.MiddleOf(gear) : default;
            calm = now != default && now == place ? calm + 1 : 0;
            place = now;
        }
        Console.WriteLine(string.Create(CultureInfo.InvariantCulture, $"click {place.X / Device.ScreenWidth:0.0000} {1 - place.Y / Device.ScreenHeight:0.0000}"));
        Vector2? pressed = null;
        for (var left = LostFrames; left > 0; left--)
        {
            window.Step();
            if (DialogManager.Instance?.TopMostDialog != null)
            {
                missed = "";
                return true;
            }
            if (pressed == null && Input.IsDown(MouseButton.Left))
                (pressed, left) = (Input.MousePosition, AnswerFrames);
        }
        missed = pressed is { } at ? $": it is at {place}, and the click arrived at {at}" : ": no click arrived";
        return false;
    }
}
