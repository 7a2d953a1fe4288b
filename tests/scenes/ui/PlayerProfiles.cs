/*
 * Plays through the dialog of a captain's card in three rounds: another player's card, the
 * player's own and another's as a moderator sees it. Connect and the listening controllers come
 * first, because everything after is driven by server messages given with Tell. Friend states,
 * blocks and bans are told one by one, and after each the scene checks which buttons are left.
 * PopAllDialogs parts the rounds, so the paths always lead into the newest card. Make builds the
 * profiles and serves the scene of player links as well.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Social.Friendships;
using Zorth.Client.Social.Profiles;
using Zorth.Client.Startup;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Scenes;

/// <summary>A captain's card with ships, reporting, blocking, and the player's own with who is blocked.</summary>
public sealed class PlayerProfiles : GameScene
{
    /// <summary>
    /// Builds a new profile at each call, so a caller may change the result, as the own card does
    /// below.
    /// </summary>
    internal static PlayerProfile2 Make(uint id, string name)
    {
        // The country packs two letters into one number, the first in the low byte: 'N' is 78 and
        // 'L' is 76, so it becomes 78 + 76 * 256 = 19534.
        var profile = new PlayerProfile2
        {
            user_id = id,
            name = name,
            captain_level = 27,
            tag = "WWWWWWWW",
            country = 'N' | 'L' << 8,
            badge = 5,
            infamy = 2480,
            battle_count = 1912,
            win_count = 1104,
            kills = 6331,
            guild_id = 4,
            guild_name = "Tideborn",
            league_tier = StaticData.LeagueTiers[8].TierID,
            last_season_infamy = 2315,
            active_ship = 1,
        };
        string[] items = ["DECK_GUN_R3_E2", "SWIVEL_GUN_R2_E1", "PATCH_KIT_R1_E1", "HULL_SCREEN_R4_E1", "PLATES_R2_E1", "BOILER_R5_E1", "RUDDER_R1_E1"];
        string[] ships = ["SHIP_SPEEDER", "SHIP_SHOOTER", "SHIP_DEFENDER"];
        // Each ship is a context of its own and carries one item less than the one before: 7, 6
        // and 5. So the card also has to show ships that aren't fully fitted.
        for (var context = 0; context < ships.Length; context++)
        {
            // Index -2 marks the ship itself; what is fitted to it counts from 0 within the same
            // context.
            profile.items.Add(new Item { type = BaseItemRow.GetRow<BaseItemRow>(ships[context])!.ID, xp = 15, context = context, index = -2, power_score = 2106 });
            for (var i = 0; i < items.Length - context; i++)
                profile.items.Add(new Item { type = BaseItemRow.GetRow<BaseItemRow>(items[i])!.ID, xp = (uint)(i * 300), context = context, index = i });
        }
        // Nothing that lies on no ship may upset the card.
        profile.items.Add(new Item { type = BaseItemRow.GetRow<BaseItemRow>(items[0])!.ID, context = 9, index = 0 });
        return profile;
    }

    /// <summary>
    /// The time that many days from now, in Unix seconds, as the bans give their end.
    /// </summary>
    private static ulong In(int days) => (ulong)GameTime.UtcNow.AddDays(days).ToUnixTimeSeconds();

    protected override void Play()
    {
        Connect();
        Listen<SocialController>();
        Listen<AppController>();
        // Makes 1001 the player, which is what tells the own card from another's later on.
        PlayedMap.CurrentMap = new LoadMap { self_client_id = 1001 };
        PlayerName.Name = "Marlow";
        Tell(new ServiceStatus { friends = true });
        var card = new MemberInfo { id = 2003, name = "Old Tally", country = 'N' | 'L' << 8, badge = 5, captain_level = 27, infamy = 2480 };
        Then("loading", () => PlayerInfoDialog.Create(2003).Show());
        // The dialog waits for 2003, so an answer about 2004 must leave it loading.
        Then("another's card is ignored", () => Tell(Make(2004, "Somebody else")), 0);
        ThenSee("still loading", () => Dialogs.Find("PlayerInfoDialog/Info/Loading")!.Active);
        Then("the card", () => Tell(Make(2003, "Old Tally")), 0.4f);
        ThenTap("PlayerInfoDialog/Info/Content/Ships/Next", 1);
        // A request that was sent but not answered shows Cancel; once the same friend is told as
        // MUTUAL, Remove takes its place.
        Then("a request", () => Tell(new UpdateFriends { added = { new Friend { status = FriendStatus.Status.SENT, info = card } } }));
        ThenTap("PlayerInfoDialog/Info/Actions/Right/Cancel", 0.5f);
        ThenSee("the question has the button's title", () => Dialogs.Find("ConfirmationDialog/Head/Title")!.Require<Label>().Text
            == Dialogs.Find("PlayerInfoDialog/Info/Actions/Right/Cancel/Label")!.Require<Label>().Text);
        ThenEscape();
        Then("a friend", () => Tell(new UpdateFriends { added = { new Friend { status = FriendStatus.Status.MUTUAL, info = card } } }));
        ThenSee("can be removed", () => Dialogs.Find("PlayerInfoDialog/Info/Actions/Right/Remove")!.Active);
        ThenTap("PlayerInfoDialog/Info/Actions/Right/Remove", 0.5f);
        // Leaves the question without confirming, so the friend is still there for the steps that
        // follow.
        ThenEscape();
        ThenTap("PlayerInfoDialog/Tabs/Report");
        ThenTap("PlayerInfoDialog/Report/Reasons/HARASSMENT");
        ThenTap("PlayerInfoDialog/Report/Send", 0.5f);
        // Two dialogs come one after the other under the same path: the first Ok confirms the
        // report, the second closes what follows it.
        ThenTap("ConfirmationDialog/Foot/Ok", 0.5f);
        ThenTap("ConfirmationDialog/Foot/Ok", 0.5f);
        ThenSee("no reason is left chosen", () => Dialogs.Find("PlayerInfoDialog/Report/Reasons")!.GetAllInChildren<Toggle>().TrueForAll(reason => !reason.Value));
        Then("blocked", () => Tell(new UpdateFriends { added = { new Friend { status = FriendStatus.Status.BLOCKED_BY_US, info = card } } }));
        ThenTap("PlayerInfoDialog/Tabs/Captain", 0.4f);
        ThenSee("only unblock is left", () => Dialogs.Find("PlayerInfoDialog/Info/Actions/Unblock")!.Active
            && Dialogs.Find("PlayerInfoDialog/Info/Actions/Right")!.Children.All(button => !button.Active));
        Then("the own card", () =>
        {
            Manager.PopAllDialogs();
            PlayerInfoDialog.Create(1001).Show();
            var own = Make(1001, "Marlow");
            // Keeps ship 1 with its six items, seven entries in all. It is also the active ship,
            // so the card still has one to show. The stray item of context 9 goes as well.
            own.items.RemoveAll(item => item.context != 1);
            // Marks the tier as not sent, so the card has to do without a league.
            own.league_tierSpecified = false;
            Tell(own);
        }, 0.5f);
        ThenTap("PlayerInfoDialog/Tabs/Blocks");
        Then("two are blocked", () => Tell(new BlockList
        {
            blocklist = { new Friend { info = card },
            new Friend { info = new MemberInfo { id = 2004, name = "Brisk" } } }
        }), 0.3f);
        ThenSee("their names", () => Dialogs.Find("PlayerInfoDialog/Blocks/List/Viewport/Content")!.GetAllInChildren<Label>(false).Exists(label => label.Text == "Brisk"));
        Then("as a moderator", () =>
        {
            Manager.PopAllDialogs();
            PlayedMap.MapData = StaticData.Maps.First(map => map.Type == MapType.Type.HUB);
            // The flags are bit positions, so each is shifted into a mask before the two are
            // joined. Map and privileges are set before the dialog is created, so that it is made
            // for a moderator.
            Account.Current.Privileges = 1ul << (int)Privilege.Flags.CHAT_MODERATOR | 1ul << (int)Privilege.Flags.GAME_MODERATOR;
            PlayerInfoDialog.Create(2003).Show();
            Tell(Make(2003, "Old Tally"));
        }, 0.5f);
        ThenTap("PlayerInfoDialog/Tabs/Admin");
        ThenSee("no ban from the game before the server has told", () => !Dialogs.Find("PlayerInfoDialog/Admin/Game")!.Active);
        // Two bans for one player, the longer first. The list has to be there before the page
        // offers anything about the game, as the check above shows.
        Then("it tells of two", () => Tell(new GameBans { bans = { new GameBan { user_id = 2003, end_timestamp = In(5) }, new GameBan { user_id = 2003, end_timestamp = In(3) } } }), 0.2f);
        ThenTap("PlayerInfoDialog/Admin/Chat/Ban");
        ThenSee("both can be lifted", () => Dialogs.Find("PlayerInfoDialog/Admin/Chat/Lift")!.Active && Dialogs.Find("PlayerInfoDialog/Admin/Game/Lift")!.Active);
        ThenTap("PlayerInfoDialog/Admin/Game/Lift/Button");
        ThenTap("PlayerInfoDialog/Tabs/Captain");
        ThenTap("PlayerInfoDialog/Tabs/Admin");
        // No new ban list is told after the tap on Lift, so going to another tab and back must not
        // bring the ban back from the old one.
        ThenSee("a lifted ban stays away", () => !Dialogs.Find("PlayerInfoDialog/Admin/Game/Lift")!.Active);
    }
}
