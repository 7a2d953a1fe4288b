using Zorth.Client.Accounts;
using Zorth.Client.Meta.Queues;
using Zorth.Client.Meta.Shops;
using Zorth.Client.Social.Chats;
using Zorth.Client.Startup;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Practice;
using Zorth.Rules.Tables;

namespace Zorth.Journeys;

/// <summary>The line is cut and the server killed, wherever the player is in the harbour: the game comes back by itself, and what was bought a moment before is there.</summary>
public sealed class StormTests : IDisposable
{
    private static readonly string[] s_places =
    [
        "shipyard", "paints", "chests", "buy-ship", "offers", "supplies", "pearls", "dive", "quests", "achievements", "calendar", "journey",
        "season", "leaderboards", "log", "options", "battle-menu", "post", "name",
    ];

    /// <summary>Another start takes its time, so the server dies only where something is kept that it must know of, and where others are talked to.</summary>
    private static readonly string[] s_graves = ["shop", "player", "guild", "talk", "lobby", "queue"];

    private readonly string m_folder = Directory.CreateTempSubdirectory("gullwake-storm").FullName;

    public void Dispose() => Directory.Delete(m_folder, true);

    private static string Seen =>
        $"{HubView.ActiveView?.Object.Name} {DialogManager.Instance!.TopMostDialog?.Object.Name} {ChatUI.Instance!.SelectedTab?.Object.Name} {MatchMakingView.Instance is { IsOn: true }}";

    private static void Open(string place, WorldCaptain other) => Doors.Open(place, place switch
    {
        "queue" => EventController.Instance!.Events[Events.CasualId],
        "player" => (other.Id, (ReportContext?)null),
        "talk" => other.ToMember(),
        _ => null,
    });

    /// <summary>What waits for the captain comes one after another, and comes to an end.</summary>
    private static void CloseAll(Journey journey)
    {
        for (var times = 0; times == 0 || DialogManager.Instance!.IsShowingDialog(); times++)
        {
            Assert.True(times < 20, $"There is no end of dialogs: {Seen}");
            DialogManager.Instance!.PopAllDialogs();
            journey.Loop.Run(0.5);
        }
    }

    [Fact]
    public void EveryPlaceInTheHarbourOutlivesIt()
    {
        using var journey = new Journey(Path.Combine(m_folder, "practice.json"), frameSeconds: 1 / 15f);
        Preferences.Set("orvex.terms", Orvex.TosDialog.Version);
        var captain = journey.Server.Account.Get<ProfileState>();
        (captain.Xp, captain.IsNamed) = (400_000, true);
        journey.Server.Account.Get<WalletState>().Amounts[ResourceType.Type.SC_ITEM] = 1_000_000;
        journey.ReachHarbour();
        var goods = new Queue<StoreItemRow>(StaticData.StoreItems.Reverse().Where(row => row.Currency == ResourceType.Type.SC_ITEM)
            .DistinctBy(row => BaseItemRow.GetRow<ItemRow>(row.ItemID)!.ItemEvoPath[0]));
        foreach (var place in s_places.Concat(s_graves))
        {
            CloseAll(journey);
            Open(place, journey.Server.World.OnlineCaptains[0]);
            journey.Loop.Run(0.5);
            var seen = Seen;
            journey.CutLine(6);
            // In the harbour both ends speak every few seconds only; but the queue's battle would begin.
            journey.Loop.Run(place == "queue" ? 1 : 5);
            Assert.True(!DisconnectedDialog.Instance.IsAlive() && Seen == seen, $"{place}: after some seconds without the server {seen} has become {Seen}");
            if (!s_graves.Contains(place))
                continue;

            var before = BothEnds.Shown;
            ShopController.BuyStoreItem(goods.Dequeue());
            journey.Until(() => BothEnds.Shown != before && BothEnds.Known(journey.Server.Realtime.Sessions.Single()) == BothEnds.Shown, $"What was bought at {place}", 5);
            before = BothEnds.Shown;
            journey.LoseServer();
            journey.Until(() => DisconnectedDialog.Instance.IsAlive(), $"The word at {place}", 90);
            journey.StartServer();
            journey.ReachHarbour(120);
            journey.Loop.Run(1);
            Assert.Equal(before, BothEnds.Shown);
            Assert.Equal(before, BothEnds.Known(journey.Server.Realtime.Sessions.Single()));
            Assert.True(journey.Errors.Count == 0, $"{place}: {string.Join('\n', journey.Errors)}");
        }
    }
}
