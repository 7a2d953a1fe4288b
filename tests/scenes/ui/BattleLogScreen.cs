/*
 * Walks through the battle log and the details of single battles, with records made by Page,
 * Details and DetailsOfRing. Messages are told by hand, and the dialogs take only what they wait
 * for, so a page or record has to follow the step that asks for it. The ids tie the two together:
 * the row at index i of page 0 is battle i + 1. The later steps share a battle as text, as a link
 * and with a guild, and depend on the tags and the config set on the way.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Links;
using Zorth.Client.Meta.Results;
using Zorth.Client.Platform;
using Zorth.Client.Social.Friendships;
using Zorth.Client.Social.Guilds;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Tables;
using Match = Zorth.Data.MatchType.Type;
using Result = Zorth.Proto.BattleHistory.Entry.Result;

namespace Zorth.Scenes;

/// <summary>Past battles, page by page, and the details of one.</summary>
public sealed class BattleLogScreen : GameScene
{
    /// <summary>
    /// Makes ten entries, newest first, whose ids go on from page to page: 1 to 10 on page 0, 11 to
    /// 20 on page 1.
    /// </summary>
    private static BattleHistory Page(uint number)
    {
        var page = new BattleHistory { page = number };
        // At least one arena must be in the table, as the entries take theirs by the remainder of
        // its count.
        var maps = StaticData.Maps.Where(map => map.Type == MapType.Type.ARENA).ToList();
        for (var i = 0; i < 10; i++)
        {
            // Indices 0, 1, 2, 4, 8 and 9 are left as ranked.
            var type = i == 3 ? Match.CUSTOM : i is 5 or 7 ? Match.EVENT : i == 6 ? Match.CASUAL : Match.RANKED;
            // Each entry is 47 minutes older than the one before, also across pages: the last of
            // page 0 lies 423 minutes back, the first of page 1 470. Indices 3 and 7 are ties, the
            // other odd ones are lost and the even ones won.
            var entry = new BattleHistory.Entry
            {
                battle_id = number * 10 + (uint)i + 1,
                timestamp = new DateTime(2026, 12, 23, 14, 32, 0, DateTimeKind.Utc).AddMinutes(-47 * (i + 10 * number)).ToFileTimeUtc(),
                result = i % 4 == 3 ? Result.TIE : i % 2 == 0 ? Result.WIN : Result.LOSE,
                map_id = maps[i % maps.Count].ID,
                ship_id = StaticData.Ships.Data[i % 6].ID,
                ship_level = 12,
                kills = (uint)i % 5,
                sc_item = 1840,
                sc_crew = 32,
                hc = 6,
                victory_tokens = 2,
                type = type,
                bots = i == 4 ? 3u : 0,
            };
            // The ties at 3 and 7 aren't ranked, so even and odd are enough to match the sign to a
            // win or a loss.
            if (type == Match.RANKED)
                entry.infamy_change = i % 2 == 0 ? 15 : -13;
            if (i == 5)
                (entry.capture_the_flag, entry.score, entry.keys) = (true, 2, 2);
            // Ships were chosen there.
            if (i == 7)
                entry.rules_flags = 4;
            page.entries.Add(entry);
        }
        return page;
    }

    /// <summary>
    /// Only the id differs from call to call; the steps change the rest on the fresh copy they get.
    /// </summary>
    private static BattleInfo Details(ulong id)
    {
        var info = new BattleInfo
        {
            battle_id = id,
            tag = "KLMNPQRS",
            timestamp = DateTime.UnixEpoch.ToFileTimeUtc(),
            map_id = Page(0).entries[0].map_id,
            winning_team = 1,
            type = Match.RANKED,
            replay_available = true,
            time_limit = 9000
        };
        for (var i = 0; i < 10; i++)
        {
            // Five captains for each team. Those with an odd index died: 5, 7 and 9 of team 2, 1
            // and 3 of team 1, which gives the "3-2" expected below, while the kills add up to 4
            // and 5. The two letters of geo are packed with the first in the low byte. Damage
            // falls from 4200 to 1500, so the unsigned subtraction stays above zero.
            info.participants.Add(new BattleInfo.Participant
            {
                user_id = 2000 + (uint)i,
                team = i < 5 ? 1u : 2,
                user_name = i == 0 ? "Marlow" : "Captain Brine",
                geo = 'F' + ('I' << 8),
                ship_id = StaticData.Ships.Data[i % 6].ID,
                ship_level = 12,
                kills = (uint)i % 3,
                damage = 4200 - 300 * (uint)i,
                died = i % 2 == 1,
                infamy = 1149,
                infamy_change = i < 5 ? 15 : -13,
            });
        }
        return info;
    }

    /// <summary>
    /// Takes the ranked record and turns it into an event with points in place of infamy.
    /// </summary>
    private static BattleInfo DetailsOfRing(ulong id)
    {
        var info = Details(id);
        (info.type, info.respawns) = (Match.EVENT, true);
        // These are the numbers behind the "100-64" in the head. The captains' points can't give
        // it, as five times 20 is 100 for both teams.
        info.teams.AddRange([new BattleInfo.Team { team = 1, score = 100, capture_points = 100 }, new BattleInfo.Team { team = 2, score = 64, capture_points = 64 }]);
        // Clearing the Specified flags marks the infamy that Details has set as absent from the
        // message.
        foreach (var captain in info.participants)
            (captain.infamySpecified, captain.infamy_changeSpecified, captain.capture_points) = (false, false, 20);
        return info;
    }

    protected override void Play()
    {
        Listen<BattleLogController>();
        // Taken after Listen, which the instance depends on.
        var log = BattleLogController.Instance!;
        Listen<GroupController>();
        Listen<SocialController>();
        // Comes back as the second half of the link that is copied further down.
        PlayerName.Tag = "BCDFGHJK";
        Then("the log book", () => Doors.Open("log"), 0.4f);
        Then("its first page", () => Tell(Page(0)), 0.4f);
        ThenSee("ten battles", () => log.Entries.Count == 10);
        // The first page has already been taken, so the same message must not add ten more
        // entries.
        Then("a page that nobody awaits", () => Tell(Page(0)));
        ThenSee("it is left out", () => log.Entries.Count == 10);
        // Index 9 is the last of the ten entries; reaching it makes the log ask for the next page.
        Then("to its end", () => Dialogs.Find("BattleLogDialog/Page/List")!.Require<RecyclingScroll>().ScrollTo(9));
        ThenSee("older ones are asked for", () => log.IsWaiting);
        Then("they come", () => Tell(Page(1)));
        ThenSee("twenty battles", () => log.Entries.Count == 20);
        // The next step opens the first row it finds, which has to be battle 1 for the record told
        // later to fit.
        Then("back to the newest", () => Dialogs.Find("BattleLogDialog/Page/List")!.Require<RecyclingScroll>().ScrollTo(0));
        Then("open it", () => Dialogs.Find("BattleLogDialog")!.GetAllInChildren<BattleLogEntry>()[0].OpenBattleInfo(), 0.4f);
        // The dialog waits for battle 1, so a record with the id 77 must leave it waiting.
        Then("another battle's record", () => Tell(Details(77)));
        ThenSee("it still waits, with nothing to share", () => Dialogs.Find("BattleInfoDialog/Waiting")!.Active && !Dialogs.Find("BattleInfoDialog/Foot/Share")!.Active);
        Then("the record", () => Tell(Details(1)), 0.4f);
        // The player's side is team 1, so a winner of 2 is a defeat and 0 a draw. Each turn has
        // its own info, so a step keeps the winner it was made with.
        foreach (var (winner, word) in new[] { (0u, "Draw"), (2u, "Defeat"), (1u, "Victory") })
        {
            var info = Details(1);
            info.winning_team = winner;
            Then("winner: " + winner, () => Tell(info), 0.1f);
            Then(word, () => Assert.Equal([word, "3-2"], Dialogs.Find("BattleInfoDialog/Tables/Head/Middle")!.GetAllInChildren<Label>().Select(label => label.Text)), 0);
        }
        // Row 7 is battle 8, the entry with rules_flags set. The first dialog is closed before,
        // and the record is told only after the new one has opened and waits for it.
        Then("a battle for the ring, in which ships were chosen", () =>
        {
            Manager.CloseCurrent();
            Dialogs.Find("BattleLogDialog")!.GetAllInChildren<BattleLogEntry>()[7].OpenBattleInfo();
            Tell(DetailsOfRing(8));
        }, 0.4f);
        Then("its mode and points", () => Assert.Equal(["Hold the ring", "100-64"],
            new[] { "Left/Mode", "Middle/Result" }.Select(part => Dialogs.Find("BattleInfoDialog/Tables/Head/" + part)!.Require<Label>().Text)), 0);
        // The captain's left edge has to lie left of the ship's right edge in all ten rows, so the
        // name takes the room of the ship.
        ThenSee("no hole where the ships would be", () => Dialogs.Find("BattleInfoDialog/Tables")!.GetAllInChildren<ResultPlayerStats>() is { Count: 10 } rows
            && rows.All(row => row.Object.Find("Captain")!.Rect.OffsetMin.X < row.Object.Find("Ship")!.Rect.OffsetMax.X));
        Then("back to the other", () =>
        {
            Manager.CloseCurrent();
            Dialogs.Find("BattleLogDialog")!.GetAllInChildren<BattleLogEntry>()[0].OpenBattleInfo();
            Tell(Details(1));
        }, 0.4f);
        ThenTap("BattleInfoDialog/Foot/Share/Picture", 1);
        ThenTap("ShareDialog/Copy");
        // The config has no REPLAY_WEB_LINK yet, so the text stands alone.
        ThenSee("no page on the web, no link", () => Device.Clipboard == "My battle in Gullwake");
        Then("no dialog of that copy", ForgetCopy);
        // Added while the share dialog is open; it is closed and opened again before the next
        // copy.
        Then("a server with such a page", () => StaticData.Config.Data.Add(new ConfigRow { Key = "REPLAY_WEB_LINK", StringVal = "https://gullwake.example/replay" }));
        ThenEscape();
        ThenTap("BattleInfoDialog/Foot/Share/Picture", 1);
        ThenTap("ShareDialog/Copy");
        // The pair is the battle's tag from Details and the player's own tag.
        ThenSee("the text has a link that a chat knows", () => ReplayLink.FindIn(Device.Clipboard) is ("KLMNPQRS", "BCDFGHJK"));
        Then("no dialog of the copy", ForgetCopy);
        ThenEscape();
        ThenTap("BattleInfoDialog/Foot/Share/Link");
        ThenSee("without a guild there is nobody to show it to", () => Dialogs.Find("ShareReplayDialog/Out")!.Active);
        // Told while the dialog is open, which has to change from its Out part to its In part by
        // itself.
        Then("a guild", () => Tell(new GroupMembership { info = GuildScene.MakeGuild(101, 3, null) }), 0.2f);
        ThenSee("the words that are proposed are counted", () => Dialogs.Find("ShareReplayDialog/In/Length")!.Require<Label>().Text == "27 / 100");
        ThenTap("ShareReplayDialog/In/Share");
        ThenTap("BattleInfoDialog/Foot/Replay");
        Then("it can't be watched", () => Tell(new WatchReplayFailed()));
        ThenSee("which is told, and the button is gone", () => Manager.TopMostDialog is ConfirmationDialog && !Dialogs.Find("BattleInfoDialog/Foot/Replay")!.Active);
        // Three escapes for three dialogs: the message about the replay, the battle and the log.
        ThenEscape();
        ThenEscape();
        ThenEscape();
        ThenSee("both are closed", () => !Manager.IsShowingDialog());
    }

    /// <summary>
    /// Destroys the alerts that a copy brings up, so that they don't linger into the following
    /// steps.
    /// </summary>
    private static void ForgetCopy()
    {
        foreach (var alert in Engine.Scenes.FindAll<AlertBox>())
            alert.Object.Destroy();
    }
}
