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
        var told = -1;
        list.Changed.Add(value => told = value);
        Then("open it", () => Tap(list.Object));
        Then("it is open", () => Assert.True(list.IsOpen));
        Then("tap beside it", () => Tap(Canvas));
        Then("it closed and told nothing", () => Assert.Equal((false, -1), (list.IsOpen, told)));
        Then("open it again", () => Tap(list.Object));
        Then("take the storm", () => Tap(list.Object.Find("Open/Option 2")!));
        Then("storm it is", () => Assert.Equal((2, 2), (list.Value, told)));
    }
}
