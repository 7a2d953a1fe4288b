/*
 * Shows a dialog with a text and a search entry, and clicks both links, the entry and a place
 * without a link. Click finds its place by asking the label itself, so the scene doesn't depend on
 * how the text is wrapped. After each click ThenCardOf answers for all three players, checks that
 * the right card took its answer, and closes it to get back to the text.
 */
using System.Numerics;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Social.Players;
using Zorth.Client.Social.Profiles;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;

namespace Zorth.Scenes;

/// <summary>A text with two links, and a row with a name: each leads to a player's card.</summary>
public sealed class PlayerLinks : GameScene
{
    private const int Finger = 901;

    private Label Text => Dialogs.Find("Thanks/Text")!.Require<Label>();

    /// <summary>Clicks the first place of the text that belongs to a link, or to none.</summary>
    private void Click(string? link)
    {
        // Tries points ten units apart, row by row from the top left, starting five units inside
        // the edge. A room 100 wide is tried at 5, 15 and so on up to 95. A link narrower and
        // lower than that grid could be missed.
        var (label, room) = (Text, Text.Object.Rect.Rect);
        for (var y = room.Max.Y - 5; y > room.Min.Y; y -= 10)
        {
            for (var x = room.Min.X + 5; x < room.Max.X; x += 10)
            {
                var point = CanvasCameras.ToScreen(label.Transform.ToWorld(new(x, y, 0)), null);
                // LinkAt gives null where there is no link, so a null argument stops at the first
                // such place.
                if (label.LinkAt(point) != link)
                    continue;
                Pointers.Press(Finger, label.Object, point);
                Pointers.Release(Finger);
                return;
            }
        }
        Assert.Fail("the text has no link " + link);
    }

    /// <summary>A card takes only the answer about its own player.</summary>
    private void ThenCardOf(string player)
    {
        Then("the server answers", () =>
        {
            // All three are told each time, so a card that took just any answer would show the
            // wrong name.
            Tell(PlayerProfiles.Make(2003, "Old Tally"));
            Tell(PlayerProfiles.Make(2004, "Vexa"));
            Tell(PlayerProfiles.Make(2005, "Brisk"));
        });
        ThenSee("the card of " + player, () => Manager.TopMostDialog is PlayerInfoDialog card && card.GetAllInChildren<Label>().Exists(label => label.Text == player));
        ThenEscape();
        Then("the text is back", () => { }, 0.5f);
    }

    protected override void Play()
    {
        Connect();
        // The player is 1001, so none of the three cards is their own.
        PlayedMap.CurrentMap = new LoadMap { self_client_id = 1001 };
        Then("thank two players", () =>
        {
            var dialog = Add("links", Dialogs);
            // One link has its id in quotes and the other hasn't; Click looks for both without
            // them. The second link reads "Vexa & crew", but its card is checked for "Vexa", the
            // name in the profile.
            dialog.Find("Text")!.Require<Label>().Text =
                "The islands were drawn by <link=2003>Old Tally</link>, and the winds were tried out in many a stormy night by <link=\"2004\">Vexa &amp; crew</link>.";
            dialog.Find("Found")!.Require<SearchPlayerEntry>().Prepare("Brisk", 2005);
            dialog.Require<SampleDialog>().Show();
        }, 0.5f);
        Then("click the first name", () => Click("2003"), 0.5f);
        ThenCardOf("Old Tally");
        Then("click the second name", () => Click("2004"), 0.5f);
        ThenCardOf("Vexa");
        ThenTap("Thanks/Found", 0.5f);
        ThenCardOf("Brisk");
        Then("click beside them", () => Click(null), 0.5f);
        ThenSee("that closes the text", () => !Manager.IsShowingDialog());
    }
}
