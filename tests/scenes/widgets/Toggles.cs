/*
 * Flips two free toggles, then three tabs joined by a ToggleGroup, in which choosing one turns the
 * others off.
 */
using Zorth.Engine;

namespace Zorth.Scenes;

public sealed class Toggles : WidgetScene
{
    protected override void Play()
    {
        var single = Put("toggle", "Switch").Require<Toggle>();
        var box = Put("checkbox", "Box").Require<Toggle>();
        var group = SceneObject.Create("Group", Canvas).AddComponent<ToggleGroup>();
        var tabs = new List<Toggle>();
        foreach (var name in (string[])["Ships", "Crew", "Guild"])
        {
            var tab = Put("tab", name, fill: o => o.GetInChildren<Label>(true)!.Text = name).Require<Toggle>();
            tab.Group = group;
            tabs.Add(tab);
        }
        tabs[0].Value = true;
        Then("tap switch and box", () =>
        {
            // Click is called directly here, while the box is switched by a tap.
            single.Click();
            Tap(box.Object);
        });
        Then("both are on", () => Assert.True(single.Value && box.Value));
        Then("choose the second tab", () => Tap(tabs[1].Object));
        Then("only that is chosen", () => Assert.Equal([false, true, false], tabs.Select(t => t.Value)));
        // In a group, a second tap on the chosen tab does not take the choice away.
        Then("tap it again", () => Tap(tabs[1].Object));
        Then("it stays", () => Assert.Same(tabs[1], group.Chosen));
    }
}
