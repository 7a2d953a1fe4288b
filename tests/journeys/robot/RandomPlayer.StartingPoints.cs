using Zorth.Client.Accounts;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Meta.Crews;
using Zorth.Client.Meta.Tutorials;
using Zorth.Client.Meta.Lobbies;
using Zorth.Client.Meta.Shops;
using Zorth.Client.Social.Chats;
using Zorth.Client.Social.Friendships;
using Zorth.Client.Social.Guilds;
using Zorth.Client.Social.Players;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Practice;
using Zorth.Rules.Tables;

namespace Zorth.Journeys;

// Where chance leads too seldom, and what is done there first; then it plays on from there.
public sealed partial class RandomPlayer
{
    private const uint CrewTutorial = 200002;

    private readonly Action[] m_startingPoints;
    private int m_visits;

    /// <summary>Each in its turn, in an order of the seed's.</summary>
    private void GoToStartingPoint()
    {
        if (TutorialController.IsTutorial)
        {
            ChatInTutorial();
            return;
        }
        if (m_visits % m_startingPoints.Length == 0)
            m_random.Shuffle(m_startingPoints);
        m_startingPoints[m_visits++ % m_startingPoints.Length]();
        Run(0.5);
    }

    /// <summary>Presses this one, if it lies on top, and looks what comes of it. After a refusal or a "no" it can be pressed again.</summary>
    private void PressTwice(Func<SceneObject?> find)
    {
        for (var i = 0; i < 2; i++)
        {
            if (find() is not { ActiveInScene: true } o || o.GetInParents<Dialog>() != DialogManager.Instance?.TopMostDialog)
                return;
            if (i > 0 && o.Get<Button>() is { } button && !m_journey.Loop.RunUntil(() => button.Works || !button.IsAlive(), s_patience.TotalSeconds))
                Assert.Fail($"{o.Path} was pressed in vain, and is dead now");
            if (!Pointers.IsAtHand(o))
                return;
            Look();
            Press(Pointers.MiddleOf(o), 1);
            Rest(1);
            Judge();
            if (i > 0 || Passing.Any() || DialogManager.Instance?.TopMostDialog is ConfirmationDialog)
            {
                Look();
                Escape();
            }
        }
    }

    private static SceneObject? MainOf(SceneObject? screen) => screen?.GetAllInChildren<Button>().Find(button => button.Style?.Name == "sun")?.Object;

    private static Proto.MemberInfo? Mate => GroupController.Instance?.GuildInfo?.members.Find(member => member.id != PlayedMap.PlayerID);

    private void SeekCaptain()
    {
        Tell("looks for a captain");
        Hold(Key.W, "w", () => SearchPlayerDialog.Create().Show());
    }

    /// <summary>The server refuses, since there is less to pay with than the player sees, and is asked again.</summary>
    private void BuyShip()
    {
        if (StaticData.Ships.FirstOrDefault(row => Captain.Level >= row.CaptainRequirement && !ShopController.Owns(row.ID)) is not { } ship)
            return;
        Tell($"looks at the ship {ship.Name}");
        if (Has(ResourceType.Type.HC) <= RichFrom)
            ChangePurse();
        m_journey.Server.RunLocked(() =>
        {
            Session.Get<Wallet>().Add(ship.BuyCurrency, (int)ship.BuyPrice);
            Session.Get<Wallet>().SendBalances();
        });
        Run(0.5);
        var dialog = BuyShipDialog.Create(ship);
        dialog.Show();
        Run(0.5);
        ChangePurse();
        PressTwice(() => MainOf(dialog.Object));
    }

    private void Talk() => TalkTo(false);

    private void TalkToBlocked() => TalkTo(true);

    /// <summary>Something is said, the next line is begun, and then the player looks elsewhere for a moment.</summary>
    private void TalkTo(bool blocks)
    {
        if (Mate is not { } mate)
            return;
        Tell($"talks with {mate.name}");
        for (var i = 0; i < 2; i++)
        {
            Doors.Open("talk", mate);
            Rest(0.5);
            if (i > 0 || Input.TypingInto == null)
                break;
            Type("Ahoy");
            Strike(Key.Enter);
            Rest(0.5);
            Type("Robin");
            Rest(0.1);
            if (blocks)
                SocialController.Block(mate.id);
            Run(0.3);
            ChatUI.Instance!.CloseClicked();
            Rest(0.5);
        }
    }

    /// <summary>Before its time, which costs pearls: that is asked first.</summary>
    private void Dive()
    {
        Tell("waits for the next dive");
        Doors.Open("dive");
        Run(1);
        PressTwice(() => Scenes.FindOne<Client.Meta.Shops.TreasureDive>()?.Object.Find("Entry/Buy"));
    }

    private void ChooseMap()
    {
        Tell("opens a room of its own");
        LobbyController.CreateLobby();
        Run(2);
        PressTwice(() => Scenes.FindOne<DropDown>()?.Object);
    }

    /// <summary>The chat stays closed meanwhile, and opens afterwards.</summary>
    private void ChatInTutorial()
    {
        PressTwice(() => Scenes.FindOne<ChatLine>()?.Object);
        Tell("leaves the tutorial");
        TutorialController.Instance!.Leave();
        Run(1);
    }

    /// <summary>What takes its time ends meanwhile.</summary>
    private void Sleep()
    {
        Tell("takes a chest, lets somebody learn and goes to bed");
        if (ShopController.Gacha?.gachas.Find(chest => chest.available && m_journey.Server.World.Tables.Gachas.First(plan => plan.ID == chest.id).Wait > 0) is { } chest)
            ShopController.PullGacha(chest.id);
        if (CrewController.Crew?.Keys.FirstOrDefault(CrewController.CanTrain) is { } officer and > 0 && !CrewController.IsTraining())
            ZorthResources.Spend(() => CrewController.StartTraining(officer), null, new Price(CrewController.NextLevel(officer)!.Currency, CrewController.NextLevel(officer)!.Price));
        Run(1);
        m_journey.Loop.Time.SetAhead(TimeSpan.FromHours(m_random.Next(7, 12)));
        Run(5);
        CountMoney();
    }
}
