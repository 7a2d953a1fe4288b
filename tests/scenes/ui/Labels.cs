/*
 * Tries the small parts of the user interface on one panel: localized texts, timers, bars, badges,
 * tooltips, tabs and double clicks. Play adds the panel and lists steps that change a part, let
 * some time pass, and read back its text, size or state. Most parts stand on their own, but the
 * language has to be set back before the later texts are compared. The waits matter as well, since
 * timers, animations and double clicks depend on them.
 */
using System.Xml.Linq;
using Zorth.Client.Net;
using Zorth.Client.Ui;
using Zorth.Engine;

namespace Zorth.Scenes;

/// <summary>Texts, countdowns, bars, badges and tooltips.</summary>
public sealed class Labels : GameScene
{
    private int m_zeros;

    private string Text(string name) => Find<Label>("Labels/Panel/" + name).Text;

    /// <summary>
    /// Takes the last one among the canvas's children, or null when no tooltip is open.
    /// </summary>
    private SceneObject? ToolTipShown => Engine.Scenes.FindTagged("TopmostCanvas")!.Children.LastOrDefault(o => o.Name == "ToolTip");

    internal override string[] MeantSo => ["/Plain", "/ToolTip/"];

    protected override void Play()
    {
        Add("labels");
        var plain = Find<TextLocalizer>("Labels/Panel/Plain");
        var rich = Find<TextLocalizer>("Labels/Panel/Rich");
        Then("name someone else's guild", () =>
        {
            plain.SetTextAndArguments("GUILD_KICK_CONFIRMATION", "<b>Brine</b>");
            rich.SetTextAndArguments("GUILD_KICK_CONFIRMATION", "<b>Brine</b>");
        });
        // Both texts got the same name with tags in it. The tags can still be read in the rich
        // text after its own markup has been stripped, so they were treated as part of the name.
        ThenSee("the name is no markup", () => Text("Plain").Contains("<b>Brine</b>") && Markup.Strip(Text("Rich")).Contains("<b>Brine</b>"));
        Then("change the language", () => Localization.Instance.SetLocale("de", false));
        ThenSee("the text is German", () => Text("Plain").Contains("aus der Gilde"));
        // The localization is shared, so German would stay on for the texts that follow.
        Then("and back", () => Localization.Instance.SetLocale("en", false));

        var timer = Find<CountdownTimer>("Labels/Panel/Timer");
        timer.OnReachedZero += () => m_zeros++;
        // The last target replaces the other two. After 0.1 seconds about 1.9 are left, which is
        // shown as 2s; 3 seconds later the timer has run out and must have told so once.
        Then("count down, and change the mind twice", () =>
        {
            timer.TargetTimeStamp = GameTime.UtcNow.AddSeconds(90).ToFileTime();
            timer.TargetTimeStamp = GameTime.UtcNow.AddSeconds(5).ToFileTime();
            timer.TargetTimeStamp = GameTime.UtcNow.AddSeconds(2).ToFileTime();
        }, 0.1f);
        ThenSee("it shows two seconds", () => Markup.Strip(Text("Timer/Left")) == "2s");
        Then("wait", () => { }, 3);
        ThenSee("it told once that it is over", () => m_zeros == 1);

        Connect();
        Then("a training that is half over", () =>
        {
            // The frame is read when the step runs, so that the training is half over at that
            // moment. At 30 frames a second, 1800 frames are the one minute that the label shows.
            var now = RealtimeConnection.Instance!.Frame.Id;
            Find<CountdownProgressBar>("Labels/Panel/Training").Prepare(now - 1800, now + 1800);
        }, 0.1f);
        Then("its bar is half full", () => Assert.Equal(("1m", 140), (Markup.Strip(Text("Training/Left"))[..2], MathF.Round(Find("Labels/Panel/Training/Bar/Mask").Rect.Width))), 0);

        var bar = Find<ProgressbarV2>("Labels/Panel/Xp");
        Then("show some experience", () => bar.Prepare(300, 1000, "{0} / {1}"));
        // The animation is told to take one second, and the step waits as long before the bar is
        // checked.
        Then("gain some", () => bar.StartRoutine(bar.Animate(800, 1)), 1);
        ThenSee("the bar filled up", () => bar.Current == 800 && Text("Xp/Label") == "800 / 1000");

        var badge = Find<CountBubble>("Labels/Panel/Quests/Count");
        ThenSee("an empty badge is hidden", () => !badge.Object.Active);
        Then("three quests", () => badge.Count = 3);
        ThenSee("the badge is back", () => badge.Object.Active && Text("Quests/Count/Label") == "3");

        Then("ask what this is", () => Tap("Labels/Panel/Help"), 0.1f);
        ThenSee("a tooltip opens", () => ToolTipShown != null);
        Then("tap elsewhere", () => Tap("Labels/Panel/Quests"));
        ThenSee("it is gone", () => ToolTipShown == null);
        Then("ask in the corner", () => Tap("Labels/Panel/Corner"), 0.1f);
        // The position is counted from the parent's middle. Taking off half the tip and adding
        // half the parent gives its lower left corner, counted from the parent's: in a parent 1000
        // wide, a tip 200 wide at -360 starts at -360 - 100 + 500 = 40, which passes.
        ThenSee("the tooltip stays inside", () =>
        {
            var tip = ToolTipShown!.Rect;
            var low = tip.AnchoredPosition - tip.Size / 2 + tip.GetParentSize() / 2;
            return low.X >= 39 && low.Y >= 39;
        });

        Then("choose a tab", () => Find<DialogTabButton>("Labels/Panel/Tabs/First").SetActive(true));
        Then("and leave another", () => Find<DialogTabButton>("Labels/Panel/Tabs/Second").SetActive(false));
        ThenSee("the chosen one is no longer new", () => !Find("Labels/Panel/Tabs/First/New").Active);

        Then("show how strong it is, and can become", () => Find<Attributebar>("Labels/Panel/Strength").SetValues(300, 450, 600, "{0} > {1}"));
        // Both widths are shares of the same full bar, 692: 300 of 600 gives 346, and 450 of 600
        // gives 519.
        ThenSee("one bar lies behind the other", () => Text("Value") == "300 > 450"
            && Find("Labels/Panel/Strength/Inner/Current").Rect.Width == 346 && Find("Labels/Panel/Strength/Inner/Potential").Rect.Width == 519);

        var doubles = 0;
        Find<DoubleClickButton>("Labels/Panel/Quests").OnDoubleClick.Add(() => doubles++);
        // The wait of 0.7 seconds is too long for a double click, so the second tap starts anew.
        Then("tap", () => Tap("Labels/Panel/Quests"), 0.7f);
        Then("and again, much later", () => Tap("Labels/Panel/Quests"), 0.2f);
        ThenSee("those were two single taps", () => doubles == 0);
        Then("and at once", () => Tap("Labels/Panel/Quests"), 0.2f);
        Then("and once more", () => Tap("Labels/Panel/Quests"), 0.2f);
        // The third tap, 0.2 seconds after the second, makes the pair. The fourth comes just as
        // fast but counts as a first one again, or there would be two.
        ThenSee("that was one double click, and the beginning of another", () => doubles == 1);

        var burst = Find("Labels/Panel/Burst");
        Then("a light flares up", () =>
        {
            burst.Require<Animator>().Machine = Content.Load<AnimationMachine>("burst");
            burst.Active = true;
        }, 0.3f);
        ThenSee("it is there", () => burst.Active);
        Then("wait until it is out", () => { }, 1.5f);
        ThenSee("it has hidden itself", () => !burst.Active);
        // This machine calls SelfDestruct at 0.2 seconds, within the half second of the step. The
        // object is destroyed then, not just hidden as before, so the check asks whether it is
        // alive.
        Then("another goes for good", () =>
        {
            burst.Require<Animator>().Machine = AnimationMachine.Parse(XElement.Parse("<m><state name='Last' length='0.2'><call at='0.2' method='SelfDestruct'/></state></m>"));
            burst.Active = true;
        }, 0.5f);
        ThenSee("it is gone", () => !burst.IsAlive());
    }
}
