/*
 * Puts up four buttons that share one click counter, then presses, releases and taps two of them.
 * The counter goes from 1, through an ignored tap on the button that is off, to 2 once that button
 * is on.
 */
using Zorth.Engine;

namespace Zorth.Scenes;

public sealed class Buttons : WidgetScene
{
    protected override void Play()
    {
        var clicks = 0;
        Button Make(string colour)
        {
            // The one colour word names the object, fills its label and selects its style.
            var button = Put("button", colour, fill: o => o.GetInChildren<Label>(true)!.Text = colour).Require<Button>();
            button.Style = ControlStyle.Parse(colour);
            button.Clicked.Add(() => clicks++);
            return button;
        }
        var sun = Make("sun");
        Make("blue");
        Make("teal");
        var off = Make("coral");
        off.Interactable = false;
        // Press and Release are separate steps, so that the sunk state can be checked between
        // them.
        Then("hold the first", () => Press(sun.Object));
        Then("it has sunk", () => Assert.Equal(ControlState.Pressed, sun.State));
        Then("let go", Release);
        Then("that was a click", () => Assert.Equal((1, ControlState.Normal), (clicks, sun.State)));
        Then("tap one that is off", () => Tap(off.Object));
        Then("nothing happened", () => Assert.Equal(1, clicks));
        Then("switch it on and tap it", () =>
        {
            off.Interactable = true;
            Tap(off.Object);
        });
        Then("that was a click too", () => Assert.Equal(2, clicks));
    }
}
