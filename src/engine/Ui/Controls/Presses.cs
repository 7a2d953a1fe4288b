namespace Zorth.Engine;

/// <summary>
/// Decides whether a press by mouse, finger or Enter counts, so that players don't press buttons that they haven't seen yet. A control takes presses when it has
/// been visible and uncovered for <see cref="LookSeconds"/>. If it costs something and appeared while the player was pressing repeatedly, they must also have paused
/// for that long. The world and the controls of a battle take every press, and simulated fingers always count.
/// </summary>
public static class Presses
{
    public const double LookSeconds = 1 / 3.0;

    /// <summary>For rounding errors: times are sums of frames.</summary>
    private const double Tolerance = 0.001;

    private static readonly List<Button> s_awaiting = [];
    private static double s_last, s_runBegan;

    /// <summary>When a key was last down, and when the present series of keys began. It goes on as long as a key is held or the next one follows quickly.</summary>
    private static double s_lastKey, s_keysBegan;
    private static bool s_wasDown;
    private static int s_touches;

    /// <summary>The button whose press is being handled.</summary>
    internal static Button? Current { get; set; }

    /// <summary>Whether the current button was clicked by another one, which has already played its sound.</summary>
    public static bool IsPassedOn { get; internal set; }

    /// <summary>Call this when a press sends a request to the server. The pressed button then takes no further press until <paramref name="isAnswered"/> returns true.</summary>
    public static void Await(Func<bool> isAnswered)
    {
        if (Current?.Await(isAnswered) == true && !s_awaiting.Contains(Current))
            s_awaiting.Add(Current);
    }

    /// <summary>Call this when a visible object shows something new: it takes presses only when the player has had time to see that.</summary>
    public static void Renew(SceneObject shown) => shown.ShownAt = GameTime.SeenTime;

    /// <summary>Whether a press on an object counts now.</summary>
    /// <param name="uncoveredAt">When an object that covered it disappeared, if there was one.</param>
    /// <param name="isOther">Whether the last press here was on another object.</param>
    public static bool Counts(SceneObject pressed, double uncoveredAt = double.NegativeInfinity, bool isOther = false)
    {
        var since = Math.Max(uncoveredAt, ShownSince(pressed));
        if (pressed.GetInParents<Canvas>() is { TakesEveryPress: true })
            return true;
        if (GameTime.SeenTime - since < LookSeconds - Tolerance)
            return false;
        // After a pause a new series of presses begins.
        var runBegan = GameTime.SeenTime - s_last < LookSeconds - Tolerance ? s_runBegan : GameTime.SeenTime;
        var cameBetween = since > runBegan || isOther && runBegan < GameTime.SeenTime;
        return !cameBetween || PricesOf(pressed).Count == 0;
    }

    /// <summary>Whether a text field that has opened by itself takes keys now: not those of a series that began before it opened, as in a battle that has just ended.</summary>
    internal static bool CountsKeys(SceneObject field) => Counts(field) && (s_lastKey < GameTime.SeenTime || s_keysBegan > ShownSince(field));

    private static double ShownSince(SceneObject shown)
    {
        var since = double.NegativeInfinity;
        for (var o = shown; o != null; o = o.Parent)
            since = Math.Max(since, o.ShownAt);
        return since;
    }

    /// <summary>The prices shown on a control that the player pays for pressing it.</summary>
    public static List<IPrice> PricesOf(SceneObject control) =>
        control.Get<Control>() is { } pressed ? control.GetAllInChildren<IPrice>().FindAll(price => price.IsToPay && ((Component)price).GetInParents<Control>() == pressed) : [];

    internal static void Step()
    {
        var now = GameTime.SeenTime;
        for (var i = s_awaiting.Count - 1; i >= 0; i--)
        {
            if (!s_awaiting[i].Missing && !s_awaiting[i].IsAnswered)
                continue;
            // The button now shows the result, which must be seen before the next press.
            if (!s_awaiting[i].Missing)
                Renew(s_awaiting[i].Object);
            s_awaiting.RemoveAt(i);
        }
        var isDown = Input.IsDown(MouseButton.Left);
        if (isDown && !s_wasDown || Input.Touches.Count > s_touches || Input.WasPressed(Key.Enter) || Input.WasPressed(Key.Space))
        {
            if (now - s_last >= LookSeconds - Tolerance)
                s_runBegan = now;
            s_last = now;
        }
        (s_wasDown, s_touches) = (isDown, Input.Touches.Count);
        if (!Input.IsAnyKeyHeld)
            return;
        if (now - s_lastKey >= LookSeconds - Tolerance)
            s_keysBegan = now;
        s_lastKey = now;
    }

    internal static void Reset()
    {
        s_awaiting.Clear();
        (s_last, s_runBegan, s_wasDown, s_touches) = (double.NegativeInfinity, double.NegativeInfinity, false, 0);
        s_lastKey = s_keysBegan = double.NegativeInfinity;
    }
}
