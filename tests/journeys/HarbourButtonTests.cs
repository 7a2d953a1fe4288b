/*
 * Presses the buttons of the harbour and checks by name which page, dialog or chat tab opens. The
 * table s_buttons is the expectation, and it is first compared with the doors that the scene
 * really has, so a new or vanished door fails with a hint. Each round then goes home, presses one
 * button and asks Opened what lies on top.
 */
using System.Numerics;
using Zorth.Client.Meta.Shipyard;
using Zorth.Client.Social.Chats;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Practice;

namespace Zorth.Journeys;

public sealed class HarbourButtonTests
{
    /// <summary>
    /// Both end in a slash so that a button's name can be appended. Where the parent itself is
    /// looked up, [..^1] cuts it off again.
    /// </summary>
    private const string Doors = "Harbour/BottomMiddleButtons/", Side = "Side/Panel/Doors/Viewport/Content/";

    /// <summary>
    /// Buttons under Doors and Side must be complete here, as the test compares them with the
    /// scene. Those at other places are pressed but not checked for completeness.
    /// </summary>
    private static readonly (string Button, string Opens)[] s_buttons =
    [
        (Doors + "ShipyardButton", "Shipyard"), (Doors + "CrewButton", "Crew"), (Doors + "ShopButton", "Shop"), (Doors + "GuildButton", "Guild"), (Doors + "CalendarButton", "CalendarDialog"),
        ("Harbour/BottomRight/BattleButton", "BattleMenu"), ("Harbour/TopRight/Settings", "OptionsDialog"), ("Harbour/TopBar/League", "Season"), ("Harbour/OwnCard", "PlayerInfoDialog"),
        ("Harbour/Journey", "CaptainJourneyDialog"), ("Harbour/Quests/Body/Head", "QuestsDialog"), ("Harbour/Quests/Body/Achievements", "AchievementsDialog"), ("Harbour/ChatLine", "Inbox"),
        (Side + "Season", "Season"), (Side + "Paints", "Paints"), (Side + "Dive", "Dive"), (Side + "Log", "BattleLogDialog"), (Side + "Post", "Inbox"), (Side + "Raffle", "Guild"),
        (Side + "Journey", "CaptainJourneyDialog"),
    ];

    /// <summary>What lies over the harbour now. The raffle is a guild's: without one the way leads to the guilds.</summary>
    private static string? Opened() => Scenes.FindOne<InventorySkinsAreaView>() != null ? "Paints"
        : (HubView.ActiveView?.Object ?? DialogManager.Instance!.TopMostDialog?.Object ?? ChatUI.Instance!.SelectedTab?.Object)?.Name;

    /// <summary>In its middle, as a finger does it: what is covered isn't pressed.</summary>
    private static void Tap(SceneObject button)
    {
        Pointers.Press(901, button, Pointers.MiddleOf(button));
        Pointers.Release(901);
    }

    [Fact]
    public void EachOpensWhatItNames()
    {
        using var journey = new Journey(frameSeconds: 1 / 30f);
        Preferences.Set("orvex.terms", Orvex.TosDialog.Version);
        // Everything is unlocked.
        var captain = journey.Server.Account.Get<ProfileState>();
        (captain.Xp, captain.IsNamed) = (400_000, true);
        journey.ReachHarbour();
        var hub = Scenes.FindNamed("Harbour")!.Parent!;
        void GoHome()
        {
            // Selecting the tab that is already selected closes it, so this must be skipped when
            // none is open.
            if (ChatUI.Instance!.SelectedTab is { } page)
                ChatUI.Instance.SelectTab(page);
            // Boxes for all those levels come one after another.
            do
            {
                // Repeated until half a second passes without a new dialog, since closing one can
                // bring up the next.
                DialogManager.Instance!.PopAllDialogs();
                HubView.ActiveView?.Object.Active = false;
                journey.Loop.Run(0.5);
            } while (DialogManager.Instance.IsShowingDialog());
        }

        // Both directions are checked: a door missing from the table would go untested, and an
        // entry without a door would fail later as a null.
        var there = hub.Find(Doors[..^1])!.Children.Select(door => Doors + door.Name).Concat(hub.Find(Side[..^1])!.Children.Select(door => Side + door.Name)).ToList();
        var known = s_buttons.Select(b => b.Button).Where(name => name.StartsWith(Doors) || name.StartsWith(Side)).ToList();
        Assert.True(!there.Except(known).Any(), $"Add to {nameof(s_buttons)} above what it opens: {string.Join(", ", there.Except(known))}");
        Assert.True(!known.Except(there).Any(), $"{nameof(s_buttons)} above names buttons that the harbour lacks: {string.Join(", ", known.Except(there))}");
        GoHome();
        // A free dive and three letters, though nobody has opened the bar yet.
        string Waiting() => hub.Find("Harbour/SideButton/Count/Label")!.Require<Label>().Text;
        // One dive and three letters make 4. The assertion repeats the condition so that a failure
        // reports what the badge says.
        journey.Loop.RunUntil(() => Waiting() == "4");
        Assert.True(Waiting() == "4", $"A dive and three letters wait behind the side bar, and its badge says {Waiting()}");
        foreach (var (name, opens) in s_buttons)
        {
            GoHome();
            var button = hub.Find(name)!;
            if (name.StartsWith(Side))
            {
                Tap(hub.Find("Harbour/SideButton/Open")!);
                journey.Loop.Run(0.5);
                // These doors sit in a scrolling list and may lie outside its visible part, where
                // a tap in the middle would miss. They are clicked directly, once the bar has been
                // opened by a real tap.
                button.Require<Button>().Click();
            }
            else
            {
                Tap(button);
            }
            journey.Loop.Run(0.5);
            Assert.True(opens == Opened(), $"{name} opens {Opened() ?? "nothing"}, not {opens}");
        }
        Assert.Empty(journey.Errors);
    }
}
