/*
 * Opens the leaderboards, sends four made-up boards and looks at where the player's own row ends
 * up. Board makes the rows, Tell hands them to the controllers listened to at the start, and Page,
 * IsOwnInView and HasPlace read the dialog. The league comes first; each later tab is tapped
 * before its board is told.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Meta.Leagues;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;

namespace Zorth.Scenes;

/// <summary>The boards, with hundreds of rows, the player somewhere among them.</summary>
public sealed class Boards : GameScene
{
    private static readonly string[] s_names = ["Captain Brine", "Vexa", "Old Tally", "Brisk", "Hollis", "Fenwick", "Nook", "Dunlin"];

    /// <summary>
    /// The index of the player's row is own, or -1 for a board without them. Points are unsigned,
    /// so most must be at least step * (count - 1): the league's last row has 1236 - 8 * 128 = 212.
    /// </summary>
    private static Leaderboard Board(Leaderboard.Type type, int count, int own, uint most, uint step)
    {
        var board = new Leaderboard { type = type };
        for (var i = 0; i < count; i++)
        {
            var entry = new Leaderboard.Entry
            {
                rank = (uint)i + 1,
                id = i == own ? PlayedMap.PlayerID : 2000 + (uint)i,
                name = i == own ? "Marlow" : s_names[i % s_names.Length],
                points = most - step * (uint)i,
                country = 'F' + ('I' << 8),
                captain_level = 12,
                badge = (uint)i % 6
            };
            // Rows 0, 3, 6 and so on stay without a guild, so both kinds of row are seen. A guild
            // board then fills in each row, with guild ids from 1 up.
            if (i % 3 != 0)
                (entry.guild_name, entry.guild_tag) = ("Tide Runners", "TIDE");
            if (type == Leaderboard.Type.GLOBAL_GUILD)
                (entry.guild_id, entry.guild_name, entry.guild_tag, entry.guild_members, entry.guild_capacity) = ((ulong)i + 1, "Tide Runners", "TIDE", 21, 30);
            board.entries.Add(entry);
        }
        return board;
    }

    /// <summary>
    /// Looks in the topmost dialog, so the boards must be open and nothing may lie over them.
    /// </summary>
    private static SceneObject Page(string name) => Manager.TopMostDialog!.Object.Find("Boards/" + name)!;

    /// <summary>
    /// The Own row stands in for the player once their place is scrolled away. Being in view
    /// therefore takes both: the name among the list's rows, and Own hidden.
    /// </summary>
    private static bool IsOwnInView(string page) => Page(page).Find("List")!.Require<RecyclingScroll>().Entries.Any(row => row.Find("Row/Player/Name")!.Require<Label>().Text == "Marlow")
        && !Page(page).Find("Own")!.Active;

    private static bool HasPlace(string page, string place) => Page(page).Find("List")!.Require<RecyclingScroll>().Entries.Any(row => row.Find("Row/Rank")!.Require<Label>().Text == place);

    protected override void Play()
    {
        (Captain.Level, Captain.Infamy, Captain.Country, Account.Current.IsMapShown, Account.Current.RankedMatchesCount) = (14, 1149, 'D' + ('E' << 8), true, 7);
        Account.Current.RankedLastPlayedTimeSec = long.MaxValue;
        // The same number as the season told below, so that season counts as seen before it is
        // told.
        SeasonController.SeenSeasonPopup = 7;
        Listen<SeasonController>();
        Listen<LeaderboardsController>();
        Then("a season runs", () => Tell(new ActiveSeason { season_id = 7, league_id = 3, league_tier = 6, end_time = 30 * 86400 * 12 }));
        Then("the boards", () => Doors.Open("leaderboards"), 0.4f);
        ThenSee("they wait", () => Page("League").Find("Spinner")!.Active);
        // Index 5 is rank 6, the place looked for below.
        Then("the own league", () => Tell(Board(Leaderboard.Type.SEASONAL_INFAMY, 129, 5, 1236, 8)), 0.4f);
        ThenSee("it opens at the own row", () => IsOwnInView("League"));
        ThenSee("who is sixth reads so", () => HasPlace("League", "6."));
        // The last index of 129 rows, far enough from index 5 to push the own row out of view.
        Then("scroll to the end", () => Page("League").Find("List")!.Require<RecyclingScroll>().ScrollTo(128));
        ThenSee("the own row stays at the edge", () => Page("League").Find("Own")!.Active);
        ThenSee("and covers nobody", () => Page("League").Find("List")!.Rect.Height + Page("League").Find("Own")!.Rect.Height <= Page("League").Rect.Height);
        ThenTap("LeaderboardsDialog/Tabs/World");
        Then("everybody", () => Tell(Board(Leaderboard.Type.GLOBAL_INFAMY, 641, 420, 3400, 5)), 0.4f);
        ThenSee("the own row is found among hundreds", () => IsOwnInView("World"));
        ThenTap("LeaderboardsDialog/Tabs/Friends");
        Then("friends", () => Tell(Board(Leaderboard.Type.FRIEND_INFAMY, 7, 2, 1236, 8)), 0.4f);
        ThenTap("LeaderboardsDialog/Tabs/Guilds");
        Then("guilds", () => Tell(Board(Leaderboard.Type.GLOBAL_GUILD, 24, -1, 42000, 900)), 0.4f);
        ThenSee("a guild is first, too", () => HasPlace("Guilds", "1."));
        ThenTap("LeaderboardsDialog/Back");
        ThenSee("it is closed", () => !Manager.IsShowingDialog());
    }
}
