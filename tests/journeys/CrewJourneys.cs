/*
 * Plays the training of officers from the button on the crew screen to the figures of the ship in
 * battle, and checks client and server against each other at each stage. Visit starts a journey on
 * the same account file with the clock moved on, so a test can leave and come back weeks later.
 * Within a visit OpenCrew has to come before Press, which looks for its buttons under the open
 * crew screen. The waits mostly watch the server's CrewState; the assertions then read what
 * CrewController has on the client.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Adverts;
using Zorth.Client.Battle.Combat;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Meta.Crews;
using Zorth.Client.Net;
using Zorth.Client.Startup;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Practice;
using Zorth.Rules.Tables;
using Attribute = Zorth.Data.PerksAttribute.Attribute;

namespace Zorth.Journeys;

/// <summary>Officers who learn while the captain fights, sleeps and stays away for weeks.</summary>
public sealed class CrewJourneys : IDisposable
{
    /// <summary>
    /// The numbers also name the officers' buttons on the screen, as in "CrewButton (20)".
    /// </summary>
    private const uint Gunner = 20, Engineer = 22, Carpenter = 23;

    /// <summary>
    /// The account file in here outlives a single Journey; that is how one visit finds what the
    /// last one left.
    /// </summary>
    private readonly string m_folder = Directory.CreateTempSubdirectory("gullwake").FullName;

    public void Dispose() => Directory.Delete(m_folder, true);

    /// <summary>Another visit to the harbour, so many days after the first one began.</summary>
    private Journey Visit(double days, Action<Practice.Account>? before = null)
    {
        var journey = new Journey(Path.Combine(m_folder, "practice.json"), frameSeconds: 1 / 30f);
        Preferences.Set("orvex.terms", Orvex.TosDialog.Version);
        // The clock moves and the account is changed before the login, so the client receives the
        // later date and the new state from the start.
        journey.Loop.Time.Advance(TimeSpan.FromDays(days));
        before?.Invoke(journey.Server.Account);
        journey.ReachHarbour();
        journey.Until(() => CrewController.Crew != null, "The crew");
        journey.Loop.Run(1);
        return journey;
    }

    private static void Press(string path) => CrewUI.Instance!.Object.Find(path)!.Require<Button>().Click();

    private static void OpenCrew()
    {
        // Dialogs left over from the login are taken away first, so that the crew screen opens
        // without them.
        DialogManager.Instance!.PopAllDialogs();
        Scenes.FindOne<CrewButtonNotification>()!.Open();
    }

    private static BattleMap GoToBattle(Journey journey, Session session)
    {
        // Puts the session into a battle directly on the server, without any search for a match.
        // The client follows by itself, so callers that need it there have to wait.
        var battle = new BattleMap(session, StaticData.Maps.First(map => map.Type == MapType.Type.ARENA), BattleRules.Deathmatch, null);
        session.MoveToMap(battle);
        journey.Server.Add(battle);
        return battle;
    }

    /// <summary>What the ship does out there.</summary>
    private static (float Shot, float Health, float Speed) Figures(BattleMap battle) =>
        (battle.Player.Skills[0].Value, battle.Player.MaxHealth, battle.Player.Ship!.Stats.Speed);

    /// <summary>
    /// Starts from a fixed base of 1000 for the first skill item, so that two results differ just
    /// by what the ship's fitting adds.
    /// </summary>
    private static float GunDamage(Fitting ship) => ship.Compute(Attribute.BASE_VALUE, 1000, ship.SkillItems.First());

    [Fact]
    public void WeeksOfTraining()
    {
        // Declared outside the visits, because the last one compares its own figures with these.
        float untrained;
        (float Shot, float Health, float Speed) first;
        using (var journey = Visit(0, account =>
        {
            // A captain with a name and some experience, and enough of the crew's currency to pay
            // for training.
            account.Get<ProfileState>().IsNamed = true;
            (account.Get<ProfileState>().Xp, account.Get<CaptainLevelState>().PaidLevel) = (600, 4);
            account.Get<WalletState>().Amounts[ResourceType.Type.SC_CREW] = 1000;
        }))
        {
            var session = journey.Server.Realtime.Sessions.Single();
            var pearls = session.Get<Wallet>()[ResourceType.Type.HC];
            // Has to be taken before the first training, as it is the measure for all later
            // damage.
            untrained = GunDamage(PlayerFitting.OfActiveShip(session));
            OpenCrew();
            Press("Officer/Train");
            journey.Until(() => session.Account.Get<CrewState>().Training == Gunner, "The first training");
            // It may be ended for nothing.
            Press("Officer/Hurry");
            journey.Until(() => session.Account.Get<CrewState>().Levels.GetValueOrDefault(Gunner) == 1, "Its end");
            // Ending it early left the pearls as they were, and the client knows of the new level
            // too.
            Assert.Equal((pearls, 1), (session.Get<Wallet>()[ResourceType.Type.HC], CrewController.GetLevel(Gunner)));

            // The second ends in the middle of a battle, and is heard of there.
            Press("Officer/Train");
            journey.Until(() => session.Account.Get<CrewState>().Training == Gunner, "The second training");
            var battle = GoToBattle(journey, session);
            journey.Until(() => ArenaController.Instance is { IsPreBattleState: true }, "The battle", 60);
            // The end is moved to 25 seconds from now, so that it falls into the battle. Writing
            // to the state tells the client nothing; the message does that, with the time turned
            // into a frame number.
            var end = journey.Loop.Time.GetUtcNow().AddSeconds(25);
            session.Account.Get<CrewState>().TrainingEnds = end;
            session.Send(new Proto.CrewTraining { crew_member_id = Gunner, finishes_at = session.FrameAt(end) });
            Assert.Equal((true, 1), (CrewController.IsTraining(Gunner), CrewController.GetLevel(Gunner)));
            // One level is worth half a percent, so level 1 gives 1.005 times the untrained
            // damage. The last argument is the tolerance.
            Assert.Equal(untrained * 1.005f, GunDamage(battle.Player.Fitting), 1f);
            // Measured with the gunner at level 1 and no other officer trained; the third visit
            // divides by these figures.
            first = Figures(battle);
            journey.Until(() => CrewController.GetLevel(Gunner) == 2, "The second training's end", 40);
            Assert.True(!PlayedMap.IsHub && Scenes.FindOne<CrewCompletedPopup>(true) != null, "Nobody heard of it in the battle");
            RealtimeConnection.Send(new Proto.LeaveMatch());
            journey.Until(() => PlayedMap.IsHub && InstanceController.Instance is { ShowMapReceived: true }, "The harbour again", 60);
            journey.Loop.Run(1);

            OpenCrew();
            Press("Officers/Grid/CrewButton (21)");
            // This training is left running when the visit ends; the next one has to find it
            // finished.
            Press("Officer/Train");
            journey.Until(() => session.Account.Get<CrewState>().Training == 21, "The helmsman's training");
            Assert.Empty(journey.Errors);
        }

        // Two weeks later it is long over; the captain has risen meanwhile, and quick training is open.
        using (var journey = Visit(14, account =>
        {
            // One point more than the levels up to 12 require together.
            account.Get<ProfileState>().Xp = (uint)StaticData.Captain.Where(row => row.LevelID <= 12).Sum(row => row.XPReq) + 1;
            account.Get<WalletState>().Amounts[ResourceType.Type.HC] = 2000;
        }))
        {
            Assert.Equal((2, 1, false), (CrewController.GetLevel(Gunner), CrewController.GetLevel(21), CrewController.IsTraining()));
            Assert.NotNull(DialogManager.Instance!.FindDialog(dialog => dialog is CaptainLevelUpDialog));
            var session = journey.Server.Realtime.Sessions.Single();
            OpenCrew();
            Press("Officers/Grid/CrewButton (20)");
            Press("Officer/Quick");
            Press("Quick/Choices/Five");
            // Price, pearls and experience are noted before the purchase, which changes the last
            // two.
            var price = CrewController.GetQuickTrainPriceHC(Gunner, 5);
            var (pearls, xp) = (session.Get<Wallet>()[ResourceType.Type.HC], session.Account.Get<ProfileState>().Xp);
            Press("Quick/Buy");
            // Two levels from the first visit and five bought now make seven.
            journey.Until(() => session.Account.Get<CrewState>().Levels[Gunner] == 7, "Five levels at once");
            Assert.Equal((7, pearls - price), (CrewController.GetLevel(Gunner), session.Get<Wallet>()[ResourceType.Type.HC]));
            // Quick training brings the captain experience as well. It is waited for separately,
            // as it need not arrive together with the level.
            journey.Until(() => Captain.XP > xp, "The captain's part");
            Assert.Equal((session.Account.Get<ProfileState>().Xp, pearls - price), (Captain.XP, ZorthResources.Get(ResourceType.Type.HC)));
            // Four levels each for two more officers, at half a percent a level, are the 2 percent
            // that health and speed show in the last visit.
            foreach (var officer in (uint[])[Engineer, Carpenter])
            {
                Press($"Officers/Grid/CrewButton ({officer})");
                Press("Officer/Quick");
                Press("Quick/Choices/Four");
                Press("Quick/Buy");
                journey.Until(() => session.Account.Get<CrewState>().Levels.GetValueOrDefault(officer) == 4, "Four levels at once");
            }
            Assert.Empty(journey.Errors);
        }

        // Nothing is changed beforehand this time, so the levels can have come from the saved
        // account alone.
        using (var journey = Visit(40))
        {
            Assert.Equal(7, CrewController.GetLevel(Gunner));
            var session = journey.Server.Realtime.Sessions.Single();
            Assert.Equal(untrained * 1.035f, GunDamage(PlayerFitting.OfActiveShip(session)), 1f);
            // Out there the same ship hits harder, stands more and is faster.
            var now = Figures(GoToBattle(journey, session));
            // The first battle was fought with the gunner at level 1, so the shot grows by 1.035 /
            // 1.005, which rounds to 1.03, and not by the full 3.5 percent.
            Assert.Equal((1.03, 1.02, 1.02), (Math.Round(now.Shot / first.Shot, 3), Math.Round(now.Health / first.Health, 3), Math.Round(now.Speed / first.Speed, 3)));
        }
    }

    /// <summary>The button waits a moment before it says whether there is a video. Who leaves meanwhile finds it working the next time.</summary>
    [Fact]
    public void AVideoTakesThreeMinutesOff()
    {
        using var journey = Visit(0, account =>
        {
            account.Get<ProfileState>().IsNamed = true;
            (account.Get<ProfileState>().Xp, account.Get<CaptainLevelState>().PaidLevel) = (9000, 30);
            account.Get<WalletState>().Amounts[ResourceType.Type.SC_CREW] = 1000;
            // At level 3 the next training is long enough for three minutes to be taken off it.
            account.Get<CrewState>().Levels[Gunner] = 3;
        });
        Bootstrap.Instance!.TOSAccepted = true;
        journey.Until(() => Orvex.Ads.Current?.HasPlacement(Ads.AdPlacementCrewTraining) == true, "The placements");
        var network = Orvex.Ads.Current!;
        OpenCrew();
        Press("Officer/Train");
        var button = CrewUI.Instance!.Object.Find("Officer/Video")!;
        journey.Loop.Run(0.5);
        // Without word from a network the button stays away. From here on the test speaks for the
        // network with Tell and TellReward.
        Assert.False(button.Active, "There are no videos on a desktop");

        network.Tell(Ads.AdPlacementCrewTraining, Orvex.Ads.State.Ready);
        journey.Loop.Step(2);
        // The screen is closed two frames after the news, while the button still waits, and opened
        // again a second later.
        CrewUI.Instance!.Object.Active = false;
        journey.Loop.Run(1);
        CrewUI.Instance!.Object.Active = true;
        // Being visible is not enough: the button can be shown while its group does not yet take
        // clicks.
        bool CanWatch() => button.Active && button.Require<ControlGroup>().Interactable;
        journey.Loop.Run(1);
        journey.Until(CanWatch, "The button", 1);

        // Returns the seconds that a video took off. The loop does not run between the two
        // readings, so no time passing by itself is counted.
        int Watch(Orvex.Ads.RewardResult result)
        {
            var left = CrewController.TrainingTimeRemaining();
            button.Require<Button>().Click();
            network.TellReward(Ads.AdPlacementCrewTraining, result, "voucher");
            network.Tell(Ads.AdPlacementCrewTraining, Orvex.Ads.State.Hidden);
            return left - CrewController.TrainingTimeRemaining();
        }
        Assert.Equal(0, Watch(Orvex.Ads.RewardResult.RewardCanceled));
        // The last video ended in the state Hidden, so the network has to report another one
        // before the button returns.
        network.Tell(Ads.AdPlacementCrewTraining, Orvex.Ads.State.Ready);
        journey.Until(CanWatch, "The button again", 6);
        Assert.Equal(CrewController.AdWatchSkipTrainingTimeSec, Watch(Orvex.Ads.RewardResult.RewardCompleted));
    }
}
