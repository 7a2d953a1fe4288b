/*
 * Adds one template with the widgets and plays them by finger and typed text, mostly with an
 * action in one step and its check in the next. Show only registers the steps; they share the
 * finger, the focus and the click count, so their order matters.
 */
using System.Numerics;
using Zorth.Engine;

namespace Zorth.Scenes;

/// <summary>Every widget of content/templates/ui on one screen.</summary>
public sealed class Widgets : TestScene
{
    protected override void Show()
    {
        Add("tests/widgets");
        var button = Find<Button>("Widgets/Left/Blue");
        // The steps run after Show has returned and share this variable; exactly 1 shows that
        // press and release together count as one click.
        var clicks = 0;
        button.Clicked.Add(() => clicks++);
        Then("tap a button", () => Tap("Widgets/Left/Blue"));
        Then("it was clicked once", () => Assert.Equal(1, clicks));
        // The finger stays down until the next step, so the pressed look can be seen and pictured.
        Then("hold it", () => Press(Find("Widgets/Left/Sun")));
        Then("let go", Release);
        Then("switch on", () => Tap("Widgets/Right/Switch"));
        Then("it is on", () => Assert.True(Find<Toggle>("Widgets/Right/Switch").Value));
        Then("open the list", () => Tap("Widgets/Right/Options"));
        Then("take the second", () => Tap("Widgets/Right/Options/Open/Option 1"));
        Then("it is taken", () => Assert.Equal(1, Find<DropDown>("Widgets/Right/Options").Value));
        Then("write a name", () => Tap("Widgets/Right/Name"));
        // Goes to the field that the tap in the step before has chosen.
        Then("type", () => Input.TellTyped("Marlow"));
        Then("it stands there", () => Assert.Equal("Marlow", Find<InputField>("Widgets/Right/Name").Text));
        // Pressing the middle is enough to set the value, without a drag: about 0.5, give or take
        // 0.02.
        Then("move the slider", () => Press(Find("Widgets/Right/Volume")));
        Then("let go of it", Release);
        Then("it is in the middle", () => Assert.Equal(0.5f, Find<Slider>("Widgets/Right/Volume").Value, 0.02f));
        Then("the list is at its top", () =>
        {
            // A vertical position of 1 is the top of the list, 0 would be its bottom.
            var view = Find<ScrollView>("Widgets/Right/List");
            Assert.Equal(5, view.Content!.Object.Children.Count);
            Assert.Equal(1, view.VerticalPosition, 0.01f);
        });
        Then("lose health", () => Find<Gauge>("Widgets/Left/Health").Value = 0.4f, 0.1f);
    }
}
