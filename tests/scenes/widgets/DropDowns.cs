/*
 * Takes one drop-down through opening, dismissing, choosing, scrolling and Escape. An option in
 * the open list is found by its index, as "Option 2" for the third, and told records what Changed
 * reports. The last steps check that Escape closes the list and is not seen by a routine that
 * looks for the same key.
 */
using System.Collections;
using Zorth.Engine;

namespace Zorth.Scenes;

public sealed class DropDowns : WidgetScene
{
    protected override void Play()
    {
        var list = Put("dropdown", "Weather").Require<DropDown>();
        list.Add("Calm", Sprite.Load("sun"));
        list.Add("Fresh breeze", Sprite.Load("wind"));
        list.Add("Storm", Sprite.Load("cloud-bolt"));
        list.Value = 0;
        // No option has the index -1, so it still stands there if Changed was not raised.
        var told = -1;
        list.Changed.Add(value => told = value);
        Then("open it", () => Tap(list.Object));
        Then("it is open", () => Assert.True(list.IsOpen));
        Then("tap beside it", () => Tap(Canvas));
        Then("it closed and told nothing", () => Assert.Equal((false, -1), (list.IsOpen, told)));
        Then("open it again", () => Tap(list.Object));
        Then("take the storm", () => Tap(list.Object.Find("Open/Viewport/Content/Option 2")!));
        Then("storm it is", () => Assert.Equal((2, 2), (list.Value, told)));
        Then("more weather than the screen has room for", () =>
        {
            // Three options and thirty more make 33, so the last has the index 32.
            list.Add(Enumerable.Range(1, 30).Select(force => new DropDown.Option($"Force {force}")));
            list.Value = 32;
            list.Open();
        });
        Then("the last can be taken", () => Tap(list.Object.Find("Open/Viewport/Content/Option 32")!));
        Then("it closed", () => Assert.False(list.IsOpen));
        Then("open it once more", () => list.Open());
        // 1 is the top end, where the first option can be tapped.
        Then("scroll to the first", () => list.Object.Find("Open")!.Require<ScrollView>().VerticalPosition = 1);
        Then("and take it", () => Tap(list.Object.Find("Open/Viewport/Content/Option 0")!));
        Then("calm again", () => Assert.Equal((0, false), (list.Value, list.IsOpen)));
        var heard = false;
        Then("open it for the last time", () => list.Open(), 0.1f);
        Then("Escape", () =>
        {
            Input.TellKey(Key.Escape, true);
            Input.TellKey(Key.Escape, false);
            // Hear yields once before it reads the key, so it looks after the list has had its
            // chance to use Escape up.
            list.StartRoutine(Hear());
        }, 0.1f);
        Then("is for the list alone", () => Assert.Equal((false, false), (list.IsOpen, heard)));

        IEnumerator Hear()
        {
            yield return null;
            heard = Input.WasPressed(Key.Escape);
        }
    }
}
