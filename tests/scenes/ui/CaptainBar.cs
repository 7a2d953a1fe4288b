using Zorth.Engine;
using Zorth.Meta;
using Zorth.UI;

namespace Zorth.Scenes;

/// <summary>The captain over the harbour.</summary>
public sealed class CaptainBar : GameScene
{
    protected override void Play()
    {
        (Captain.Level, Captain.XP, Captain.Infamy, Captain.Badge) = (4, 60 + 200 + 220 + 90, 1284, 1);
        (PlayerName.Tag, PlayerName.Name) = ("TIDE", "Marlow");
        var bar = Add("widgets/TopBar").Require<TopBar>();
        string Text(string path) => Find<Label>("TopBar/" + path).Text;

        // Without a harbour it waits; here it is told to show itself.
        Then("the harbour is there", () => bar.StartRoutine(bar.ShowNow()), 2);
        ThenSee("the captain is shown", () => (Text("Captain/Names/Name"), Text("Captain/Level/Label"), Text("League/Infamy")) == ("Marlow", "4", "1284"));
        ThenSee("so is the experience of this level", () => Text("Captain/Xp/Text").StartsWith("90 / "));
        Then("sail with a mate", () => bar.ShowFleet("Brine", true), 1);
        ThenSee("a notice tells it", () => Find("TopBar/Formed").Active && Text("Formed/Text").Contains("Brine"));
        Then("it goes", () => { }, 3);
        ThenSee("the mate stays", () => !Find("TopBar/Formed").Active && Find("TopBar/Fleet/Peer").Active);
        Then("the mate leaves", () => bar.EndFleet(true), 1);
        ThenSee("another notice", () => Find("TopBar/Disbanded").Active);
        Then("back to nobody", () =>
        {
            (Captain.Level, Captain.XP, Captain.Infamy) = (1, 0, null);
            (PlayerName.Tag, PlayerName.Name) = (null, "");
        });
    }
}
