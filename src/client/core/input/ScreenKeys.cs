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

    /// <summary>Screens that want Escape only, and leave Enter to the one that they are a part of.</summary>
    private static readonly HashSet<Behaviour> s_withoutEnter = [];

    /// <summary>When the screen on top was uncovered, as <see cref="GameTime.SeenTime"/> counts.</summary>
    private static double s_topSince;

    /// <summary>Adds a reason for the keys to do nothing, such as a purchase under way.</summary>
    public static void BlockWhile(Func<bool> holds) => s_blocks.Add(holds);

    /// <summary>From OnEnable: the keys are for this screen until it is switched off, but for what opens above it.</summary>
    public static void TakeKeys(this Behaviour screen)
    {
        Raise(screen);
        screen.AtEnd(() => Release(screen));
    }

    /// <summary>The same for a part of a screen that wants Escape only.</summary>
    public static void TakeEscape(this Behaviour part)
    {
        s_withoutEnter.Add(part);
        part.TakeKeys();
    }

    /// <summary>The same for a screen that comes and goes while its object stays; it must be released.</summary>
    public static void Raise(Behaviour screen)
    {
        s_screens.Remove(screen);
        s_screens.Add(screen);
    }

    public static void Release(Behaviour screen)
    {
        var top = Top;
        s_screens.Remove(screen);
        s_withoutEnter.Remove(screen);
        if (top != Top)
            s_topSince = GameTime.SeenTime;
    }

    /// <summary>True once a press of Escape, for the screen on top only.</summary>
    public static bool UseEscape(Behaviour screen) => Input.WasPressed(Key.Escape) && !IsBlocked && Top == screen && Input.UseKey(Key.Escape);

    /// <summary>True once a press of Enter, for the screen on top only, if that and what is pressed have been there long enough to be seen.</summary>
    public static bool UseEnter(Behaviour screen, SceneObject pressed) =>
        Input.WasPressed(Key.Enter) && TakesEnter(screen) && Input.UseKey(Key.Enter) && Presses.Count(pressed, s_topSince);

    /// <summary>Enter clicks the screen's main button, if there is one that works.</summary>
    public static void ClickMain(Behaviour screen, SceneObject root)
    {
        if (Input.WasPressed(Key.Enter) && MainButton(root) is { } main && UseEnter(screen, main.Object))
            main.Click();
    }

    /// <summary>The one yellow button that works; null if there are several.</summary>
    public static Button? MainButton(SceneObject root) =>
        root.GetAllInChildren<Button>().FindAll(button => button.Style?.Name == MainStyle && button.Works) is [var only] ? only : null;

    private static bool IsBlocked => s_blocks.Exists(holds => holds());

    private static bool TakesEnter(Behaviour screen) =>
        !IsBlocked && Top is { } top && (top == screen || s_withoutEnter.Contains(top) && top.Object.IsWithin(screen.Object));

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
