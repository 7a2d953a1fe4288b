/*
 * Plays the part of the outside services for a running client: a privacy page that calls for
 * consent, and an advert network that brings pictures and rewards. The tests first reach the
 * harbour, and those for adverts accept the terms and wait until their placement exists before
 * they tell it anything. What the network says goes in through Orvex.Ads.Current, and the outcome
 * is read from the popups on the screen or from the callbacks.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Adverts;
using Zorth.Client.Meta.Options;
using Zorth.Client.Startup;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Rules.Tables;
using AdState = Orvex.Ads.State;
using Result = Orvex.Ads.RewardResult;

namespace Zorth.Journeys;

/// <summary>What the platform's services do in a running game.</summary>
public sealed class PlatformTests
{
    /// <summary>Who keeps something of the players asks them, once.</summary>
    [Fact]
    public void AServerWithAPrivacyPageAsksForConsentOnce()
    {
        using var journey = new Journey(frameSeconds: 1 / 15f);
        GDPRConsentDialog? Dialog() => Scenes.FindOne<GDPRConsentDialog>();
        // A newcomer has a name to give and terms to accept first: the lowest button goes on.
        void Agree()
        {
            // Leaves the consent question alone, since the test itself has to answer it, and skips
            // a dialog that is already being destroyed.
            if (DialogManager.Instance is not { TopMostDialog: { } dialog and not GDPRConsentDialog } || !dialog.IsAlive())
                return;
            // Does one thing per call: an empty name is filled in now, and the button is pressed
            // in a later frame.
            if (dialog.GetInChildren<InputField>() is { Text: "" } name)
                name.Text = "Robin";
            else
                dialog.GetAllInChildren<Button>().Where(b => b.Interactable).MinBy(b => b.Transform.Position.Y)?.Click();
        }

        // Must be set before the harbour is reached, where the question is asked.
        Orvex.PrivacyWeb.Address = "https://example.com/privacy";
        journey.ReachHarbour();
        journey.Until(() =>
        {
            Agree();
            return Dialog() != null;
        }, "The question");
        Dialog()!.Object.GetAllInChildren<Button>().Single(b => b.Object.Name == "Accept").Click();
        // Restarts within the same journey, so the answer just given is still stored.
        AppController.Instance!.Reboot();
        journey.Until(() => Bootstrap.Instance?.Status != Bootstrap.State.DONE, "The new start");
        journey.ReachHarbour();
        // 60 frames at a fifteenth of a second are 4 seconds. Agree goes on clearing other
        // dialogs, so that none of them can hide a second question by standing in its way.
        for (var i = 0; i < 60; i++)
        {
            journey.Loop.Step();
            Agree();
            Assert.Null(Dialog());
        }
        Orvex.PrivacyWeb.Address = "";
    }

    /// <summary>What is no picture is refused and leaves nothing behind.</summary>
    [Fact]
    public void AnAdvertsPictureOpensInTheHarbour()
    {
        using var journey = new Journey(frameSeconds: 1 / 15f);
        journey.ReachHarbour();
        Bootstrap.Instance!.TOSAccepted = true;
        StaticData.Config.Single(row => row.Key == "ENABLE_MAIN_MENU_POPUP").U32Val = 1;
        Ads.Instance!.TryShowCrossPromo();
        journey.Until(() => Orvex.Ads.Current?.HasPlacement(Ads.CrossPromoPlacement) == true, "The placement");
        var picture = Content.ReadBytes("loading/harbour.jpg")!;
        (bool IsShown, int Popups) Bring(string type, byte[] content)
        {
            // Tells whether the content was accepted, and after two frames how many popups are
            // open.
            var isShown = Orvex.Ads.Current!.TellContent(Ads.CrossPromoPlacement, type, content);
            journey.Loop.Step(2);
            return (isShown, Scenes.FindAll<CrossPromoPopup>().Count);
        }
        // The same good picture is refused for its type: "image/jpg" is accepted below,
        // "image/jpeg" isn't.
        Assert.Equal((false, 0), Bring("image/jpeg", picture));
        Assert.Equal((false, 0), Bring("image/jpg", [1, 2, 3]));
        // In a battle even a good picture is refused. The map is then set back, and the same call
        // succeeds.
        Account.Current.Map = MapType.Type.ARENA;
        Assert.Equal((false, 0), Bring("image/jpg", picture));
        Account.Current.Map = MapType.Type.HUB;
        Assert.Equal((true, 1), Bring("image/jpg", picture));
        Scenes.FindOne<CrossPromoPopup>()!.Object.Find("Picture")!.Require<Button>().Click();
        journey.Loop.Step(2);
        Assert.Empty(Scenes.FindAll<CrossPromoPopup>());
        Assert.Empty(journey.Errors);
    }

    /// <summary>A desktop has no adverts; where a network brings some, each request is answered once, and its voucher stays a secret.</summary>
    [Fact]
    public void AnAdvertAnswersOnce()
    {
        using var journey = new Journey(frameSeconds: 1 / 15f);
        var log = new List<string>();
        void Hear(LogLevel level, string text) => log.Add(text);
        Log.Written += Hear;
        journey.ReachHarbour();
        Bootstrap.Instance!.TOSAccepted = true;
        journey.Until(() => Orvex.Ads.Current?.HasPlacement(Ads.ShopHurryPlacement) == true, "The placements");
        var network = Orvex.Ads.Current!;
        var answers = new List<string>();
        // Notes both callbacks in one list, so that their order can be checked as well as their
        // number.
        void Watch() => Ads.Instance!.WatchShopSkip(result => answers.Add(result.ToString()), () => answers.Add("hidden"));
        // Empties the list as it reads it, so each check sees only what came since the last one
        // and a second answer would show up.
        string Answers()
        {
            var all = string.Join(' ', answers);
            answers.Clear();
            return all;
        }

        // Nothing can be shown: the player isn't made to wait for it.
        Assert.False(Ads.HaveShopHurry);
        Watch();
        Assert.Equal("RewardCompleted hidden", Answers());

        network.Tell(Ads.ShopHurryPlacement, AdState.Ready);
        Assert.True(Ads.HaveShopHurry);
        Watch();
        // With an advert ready nothing is answered until the network reports.
        Assert.Equal("", Answers());
        network.TellReward(Ads.ShopHurryPlacement, Result.RewardCanceled, "voucher-4711");
        network.Tell(Ads.ShopHurryPlacement, AdState.Hidden);
        Assert.Equal("RewardCanceled hidden", Answers());

        network.Tell(Ads.ShopHurryPlacement, AdState.Ready);
        Watch();
        // Here the advert closes before its reward is confirmed. "hidden" must still come second,
        // so it has to wait for the result, and the network's RewardConfirmed reaches the caller
        // as RewardCompleted.
        network.Tell(Ads.ShopHurryPlacement, AdState.Hidden);
        network.TellReward(Ads.ShopHurryPlacement, Result.RewardConfirmed, "voucher-4711");
        Assert.Equal("RewardCompleted hidden", Answers());
        Log.Written -= Hear;
        // The log was heard from before the harbour on, and both vouchers, the cancelled and the
        // confirmed, contain these digits.
        Assert.DoesNotContain(log, line => line.Contains("4711"));
    }
}
