/*
 * Opens the results page ten times, in five rhythms by mouse and by Enter, and checks that steady
 * pressing brings up the tables within a second. Each run calls Prepare and starts PressOn, which
 * feeds input frame by frame and leaves its measured time in m_waited for the check that follows.
 * The last page stays open for the checks of Enter and Escape.
 */
using System.Collections;
using Zorth.Client.Meta.Results;
using Zorth.Engine;

namespace Zorth.Scenes;

/// <summary>The same page for a captain who presses on in a steady rhythm, by the mouse or by Enter: "Continue" answers within a second of coming up.</summary>
public sealed class BattleResultsPressedOn : BattleResults
{
    /// <summary>
    /// Seconds from the button's coming up to the end of PressOn, or 0 while that still runs. Later
    /// a click sets it back to 0 as a mark.
    /// </summary>
    private double m_waited;

    protected override void Play()
    {
        foreach (var beat in new[] { 0.15, 0.22, 0.28, 0.45, 0.5 })
        {
            foreach (var byEnter in new[] { false, true })
            {
                Then($"press every {beat} s {(byEnter ? "by Enter" : "by the mouse")}", () =>
                {
                    // The old page must be gone at once, or the path could find it in place of the
                    // new one.
                    if (Canvas.Find("ArenaResults") is { } last)
                        last.DestroyNow();
                    Prepare();
                    m_waited = 0;
                    Manager.StartRoutine(PressOn(beat, byEnter));
                }, 4);
                ThenSee("the tables are there within a second", () => Find("ArenaResults/Page2").Active && m_waited > 0 && m_waited < 1);
            }
        }
        ThenSee("another battle is offered", () => Find("ArenaResults/Page2/Next").Active);
        Then("Enter takes it", () => Find<Button>("ArenaResults/Page2/Next").Clicked.Add(() => m_waited = 0), 0.5f);
        ThenPress(Key.Enter);
        ThenSee("it was pressed", () => m_waited == 0);
        ThenEscape();
        ThenSee("Escape leads back to the count", () => Find("ArenaResults/Page1").Active);
        Then("back to nobody", Forget);
    }

    private IEnumerator PressOn(double beat, bool byEnter)
    {
        var (go, tables) = (Find("ArenaResults/Go"), Find("ArenaResults/Page2"));
        var (next, cameAt) = (GameTime.RealTime, 0.0);
        var isDown = false;
        Input.TellMouse(Pointers.MiddleOf(go));
        // Only clicks hurry the count.
        if (byEnter)
            Find<ArenaResultsUI>("ArenaResults").SkipToEnd();
        // Goes on after the tables are up until the press is let go, so nothing stays held down
        // for the next run.
        while (!tables.Active || isDown)
        {
            if (cameAt == 0 && go.ActiveInScene)
                cameAt = GameTime.RealTime;
            if (isDown || GameTime.RealTime >= next)
            {
                isDown = !isDown;
                // Only a press moves the plan on, and from the planned time: a beat of 0.15 plans
                // presses at 0, 0.15 and 0.30, however long the frames are. The release follows
                // one frame after the press.
                next += isDown ? beat : 0;
                if (byEnter)
                    Input.TellKey(Key.Enter, isDown);
                else
                    Input.TellButton(MouseButton.Left, isDown);
            }
            yield return null;
        }
        m_waited = GameTime.RealTime - cameAt;
    }
}
