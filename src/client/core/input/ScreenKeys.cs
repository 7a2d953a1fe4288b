using Zorth.Engine;

namespace Zorth;

/// <summary>
/// Escape and Enter are for the screen on top: of all that asked for them the one on the highest canvas, and there the one that opened last.
/// </summary>
public static class ScreenKeys
{
    private const string MainStyle = "sun";

    private static readonly List<Behaviour> s_screens = [];
    private static readonly List<Func<bool>> s_blocks = [];

    /// <summary>Adds a reason for the keys to do nothing, such as a purchase under way.</summary>
    public static void BlockWhile(Func<bool> holds) => s_blocks.Add(holds);

    /// <summary>From OnEnable: the keys are for this screen until it is switched off, but for what opens above it.</summary>
    public static void TakeKeys(this Behaviour screen)
    {
        Raise(screen);
        screen.AtEnd(() => Release(screen));
    }

    /// <summary>The same for a screen that comes and goes while its object stays; it must be released.</summary>
    public static void Raise(Behaviour screen)
    {
        s_screens.Remove(screen);
        s_screens.Add(screen);
    }

    public static void Release(Behaviour screen) => s_screens.Remove(screen);

    /// <summary>True once a press of Escape, for the screen on top only.</summary>
    public static bool UseEscape(Behaviour screen) => Use(Key.Escape, screen);

    public static bool UseEnter(Behaviour screen) => Use(Key.Enter, screen);

    /// <summary>Enter clicks the screen's main button, if there is one that works.</summary>
    public static void ClickMain(Behaviour screen, SceneObject root)
    {
        if (!Input.WasPressed(Key.Enter) || !IsFor(screen))
            return;
        var main = root.GetAllInChildren<Button>().FindAll(button => button.Style?.Name == MainStyle && button.Works);
        if (main.Count == 1 && Input.UseKey(Key.Enter))
            main[0].Click();
    }

    private static bool Use(Key key, Behaviour screen) => Input.WasPressed(key) && IsFor(screen) && Input.UseKey(key);

    private static bool IsFor(Behaviour screen) => !s_blocks.Exists(holds => holds()) && Top == screen;

    /// <summary>The screen that the keys are for.</summary>
    public static Behaviour? Top
    {
        get
        {
            var (top, order) = (default(Behaviour), int.MinValue);
            foreach (var other in s_screens)
            {
                if ((other.GetInParents<Canvas>()?.Order ?? 0) is var its && its >= order)
                    (top, order) = (other, its);
            }
            return top;
        }
    }
}
