namespace Zorth.Engine;

/// <summary>
/// Decides whether a press counts, by mouse, finger or Enter: it means what the player has seen. What comes up takes a press once it has been
/// shown and uncovered for <see cref="LookSeconds"/>. What costs something and came up while the player pressed on also waits until that has
/// paused for as long. Ships, the sea and the controls of a battle take every press, and so do the fingers that code lends.
/// </summary>
public static class Presses
{
    public const double LookSeconds = 1 / 3.0;

    /// <summary>Frames are added up, so that a third of a second may fall short by a hair.</summary>
    private const double Tolerance = 0.001;

    private static readonly List<Button> s_awaiting = [];
    private static double s_last, s_runBegan;
    private static bool s_wasDown;
    private static int s_touches;

    /// <summary>The button whose press is being handled.</summary>
    internal static Button? Current { get; set; }

    /// <summary>The button whose press is being handled was pressed by another one, which has a sound of its own.</summary>
    public static bool IsPassedOn { get; internal set; }

    /// <summary>Said by whoever sends a question on: it concerns the button that was pressed for it, if one was. Until it is answered the button takes no other press.</summary>
    public static void Await(Func<bool> isAnswered)
    {
        if (Current?.Await(isAnswered) == true && !s_awaiting.Contains(Current))
            s_awaiting.Add(Current);
    }

    /// <summary>Something that stood there already shows something new, and takes no press before that has been seen.</summary>
    public static void Renew(SceneObject shown) => shown.ShownAt = GameTime.SeenTime;

    /// <summary>Whether a press on this would count now.</summary>
    /// <param name="uncoveredAt">When what lay over it went, if something did.</param>
    /// <param name="isOther">The last press was for something else in this place.</param>
    public static bool Count(SceneObject pressed, double uncoveredAt = double.NegativeInfinity, bool isOther = false)
    {
        var since = uncoveredAt;
        Canvas? canvas = null;
        for (var o = pressed; o != null; o = o.Parent)
        {
            since = Math.Max(since, o.ShownAt);
            canvas ??= o.Get<Canvas>();
        }
        if (canvas is { TakesEveryPress: true })
            return true;
        if (GameTime.SeenTime - since < LookSeconds - Tolerance)
            return false;
        // After a pause a press begins anew.
        var runBegan = GameTime.SeenTime - s_last < LookSeconds - Tolerance ? s_runBegan : GameTime.SeenTime;
        var cameBetween = since > runBegan || isOther && runBegan < GameTime.SeenTime;
        return !cameBetween || PricesOf(pressed).Count == 0;
    }

    /// <summary>What is to be paid for a press on this control, by the labels that say so.</summary>
    public static List<IPrice> PricesOf(SceneObject control) =>
        control.Get<Control>() is { } pressed ? control.GetAllInChildren<IPrice>().FindAll(price => price.IsToPay && ((Component)price).GetInParents<Control>() == pressed) : [];

    internal static void Step()
    {
        var now = GameTime.SeenTime;
        for (var i = s_awaiting.Count - 1; i >= 0; i--)
        {
            if (!s_awaiting[i].Missing && !s_awaiting[i].IsAnswered)
                continue;
            // What it says now is the answer.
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
    }

    internal static void Reset()
    {
        s_awaiting.Clear();
        (s_last, s_runBegan, s_wasDown, s_touches) = (double.NegativeInfinity, double.NegativeInfinity, false, 0);
    }
}
