using Zorth.Engine;

namespace Zorth;

/// <summary>
/// Gives the keys Escape and Enter to the screen on top: of all that asked for them the one on the highest canvas, and there the one that opened last.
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

    /// <summary>The keys do nothing as long as this returns true, such as during a purchase.</summary>
    public static void BlockWhile(Func<bool> holds) => s_blocks.Add(holds);

    /// <summary>Called in OnEnable: the keys are for this screen until it is disabled, except while another one is open above it.</summary>
    public static void TakeKeys(this Behaviour screen)
    {
        Raise(screen);
        screen.AtEnd(() => Release(screen));
    }

    /// <summary>As <see cref="TakeKeys"/>, for a part of a screen that wants Escape only.</summary>
    public static void TakeEscape(this Behaviour part)
    {
        s_withoutEnter.Add(part);
        part.TakeKeys();
    }

    /// <summary>As <see cref="TakeKeys"/>, for a screen that is shown and hidden while its object stays enabled; <see cref="Release"/> must follow.</summary>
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

    /// <summary>Whether Escape was pressed and is meant for this screen. Uses the key up: the next call returns false.</summary>
    public static bool UseEscape(Behaviour screen) => Input.WasPressed(Key.Escape) && !IsBlocked && Top == screen && Input.UseKey(Key.Escape);

    /// <summary>Whether Enter was pressed and is meant for this screen. Uses the key up. False if the screen or <paramref name="pressed"/>, which Enter would click, has only just appeared.</summary>
    public static bool UseEnter(Behaviour screen, SceneObject pressed) =>
        Input.WasPressed(Key.Enter) && TakesEnter(screen) && Input.UseKey(Key.Enter) && Presses.Counts(pressed, s_topSince);

    /// <summary>Clicks the screen's main button if Enter was pressed.</summary>
    public static void ClickMain(Behaviour screen, SceneObject root)
    {
        if (Input.WasPressed(Key.Enter) && MainButton(root) is { } main && UseEnter(screen, main.Object))
            main.Click();
    }

    /// <summary>The yellow button below <paramref name="root"/> that can be clicked; null if there is none or more than one.</summary>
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
                if ((other.GetInParents<Canvas>()?.Order ?? 0) is var itsOrder && itsOrder >= order)
                    (top, order) = (other, itsOrder);
            }
            return top;
        }
    }
}
