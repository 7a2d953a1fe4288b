/*
 * Works one slider by pressing and dragging, and sets another, which has steps, from code.
 */
using System.Numerics;
using Zorth.Engine;

namespace Zorth.Scenes;

public sealed class Sliders : WidgetScene
{
    protected override void Play()
    {
        var smooth = Put("slider", "Smooth").Require<Slider>();
        var stepped = Put("slider", "Stepped").Require<Slider>();
        (stepped.Max, stepped.Step) = (5, 1);
        var told = 0;
        stepped.Changed.Add(() => told++);
        Then("press in the middle", () => Press(smooth.Object));
        Then("the knob jumped there", () => Assert.Equal(0.5f, smooth.Value, 0.02f));
        // 134 is about a quarter of the knob's travel, as the value goes from 0.5 to 0.75.
        Then("drag it on", () => DragBy(smooth.Object, new Vector2(134, 0)));
        Then("it followed", () => Assert.Equal(0.75f, smooth.Value, 0.02f));
        Then("let go", Release);
        // With a step of 1, 3.4 settles on 3, and setting it here does not raise Changed.
        Then("set the other from code", () => stepped.Value = 3.4f);
        Then("it stands on a step and told nobody", () => Assert.Equal((3f, 0), (stepped.Value, told)));
    }
}
