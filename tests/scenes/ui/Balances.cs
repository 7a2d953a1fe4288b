/*
 * Drives the bars with the player's balances through gains, payments and a full store, then the
 * dialogs that explain a resource or ask about a price. Balances are changed through
 * ZorthResources, and the checks read what the labels, gauges and particles show. The waits
 * matter: a gain is looked at once on its way and again after its arrival. Each part starts from
 * the balance and the closed dialogs that the one before leaves.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Meta.Shops;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Proto;

namespace Zorth.Scenes;

/// <summary>What the player has: gains fly to their counter, a tap tells what a thing is for.</summary>
public sealed class Balances : GameScene
{
    private string Gold => Find<Label>("Bars/Gold/Amount").Text;

    private float Filled(string bar) => Find<Image>($"Bars/{bar}/Amount/Gauge/Filled").Fill;

    /// <summary>
    /// Counts the particles of all systems in the scene, so 0 means that nothing flies to any
    /// counter.
    /// </summary>
    private static int Flying => Engine.Scenes.FindAll<Particles>().Sum(particles => particles.Count);

    protected override void Play()
    {
        // Set before the bars are added, so that the first amount they show is not a change.
        ZorthResources.Set(ResourceType.Type.SC_ITEM, 2000);
        ZorthResources.Set(ResourceType.Type.HC, 300, 260);
        Listen<InstanceController>();
        Add("balances");
        Then("come home", () => Tell(new ShowMap()), 0.5f);
        ThenSee("the first balance is no gain", () => (Gold, Flying) == ("2000", 0));
        Then("win a battle", () => ZorthResources.Set(ResourceType.Type.SC_ITEM, 4600), 0.3f);
        // Looks in the middle of the count: the label has to be past 2000 and not yet at 4600.
        ThenSee("gold is on its way and counts up", () => Flying >= 10 && Gold != "2000" && Gold != "4600");
        // Does nothing but give the particles and the counter time to finish.
        Then("wait", () => { }, 4);
        ThenSee("all has arrived", () => (Gold, Flying) == ("4600", 0));
        // Leaves 4600 - 4000 = 600. The short wait is part of the check, as a payment must not
        // count down slowly.
        Then("pay", () => ZorthResources.Use(ResourceType.Type.SC_ITEM, 4000), 0.1f);
        ThenSee("that is shown at once", () => Gold == "600");
        // Needs a resource with a cap, for Cap may be null. The tolerance allows for rounding in
        // the fraction.
        ThenSee("the gauge tells how much room is left", () => Math.Abs(Filled("Gold") - 600f / ZorthResources.Cap(ResourceType.Type.SC_ITEM)!.Value) < 0.001f);
        Then("fill the store", () => ZorthResources.Set(ResourceType.Type.SC_ITEM, ZorthResources.Cap(ResourceType.Type.SC_ITEM)!.Value), 4);
        // The amount equals the cap, so the fraction is exactly 1 and needs no tolerance.
        ThenSee("it is full", () => Filled("Gold") == 1 && Find<Label>("Bars/Gold/Amount").Colour == ZorthColors.red);

        // The dialog is shown first, so the gain from 300 to 340 happens while the bars are
        // covered. The label has to stay at 300 until the dialog is closed.
        Then("win pearls behind a dialog", () =>
        {
            CurrencyBalanceDialog.Create("MT_IAP_PEARLS", ResourceType.Type.HC).Show();
            ZorthResources.Set(ResourceType.Type.HC, 340, 300);
        }, 0.6f);
        ThenSee("they wait until they can be seen", () => Flying == 0 && Find<Label>("Bars/Pearls/Amount").Text == "300");
        ThenTap("CurrencyBalanceDialog/Close");
        ThenSee("then they come", () => Flying > 0);

        Then("find a treasure", () => ZorthResources.Set(ResourceType.Type.HC, 8_888_888), 6);
        ThenSee("millions have room", () => Find<Label>("Bars/Pearls/Amount").Text == PriceLabel.FormatCurrency(8_888_888, false));
        Then("there too", () => CurrencyBalanceDialog.Create("MT_IAP_PEARLS", ResourceType.Type.HC).Show());
        ThenEscape();

        // The order is the point: the question takes its price from the button at 40, and only
        // then the button falls to 38 and is hidden. The question has to show 38 although its
        // source is no longer active.
        Then("ask about a price that falls", () =>
        {
            var button = Add("PriceLabel").Require<PriceLabel>();
            button.Prepare(40, ResourceType.Type.HC);
            var question = ConfirmationDialog.Create();
            question.Price!.Prepare(button);
            question.ShowPrice(true);
            question.Show();
            button.Prepare(38, ResourceType.Type.HC);
            button.Object.Active = false;
        });
        ThenSee("the question follows it", () => Dialogs.Find("ConfirmationDialog/Price")!.Require<PriceLabel>().Cost!.Value.Value == 38);
        ThenEscape();
        Then("name a price", () =>
        {
            var dialog = ConfirmationDialog.Create();
            dialog.Price!.Prepare(400, ResourceType.Type.SC_ITEM);
            dialog.ShowPrice(true);
            dialog.SetOkToClose();
            dialog.Show();
        });
        // The info opens above the question, so the next escape closes the info alone and Ok can
        // still be tapped.
        ThenTap("ConfirmationDialog/Price");
        ThenSee("a tap on it tells where to find gold", () => Manager.TopMostDialog is ResourceInfoDialog);
        ThenEscape();
        ThenTap("ConfirmationDialog/Foot/Ok");
        ThenSee("that was all", () => !Manager.IsShowingDialog());
        Then("ask what green bronze is", () => ResourceInfoDialog.Create(ResourceType.Type.SC_UPGRADE_R2).Show(), 0.3f);
        // Counts active children only, as hidden ones are no places that the player sees.
        ThenSee("it tells where to find it", () => Dialogs.Find("ResourceInfoDialog/Where/Places")!.Children.Count(place => place.Active) == 6);
        ThenEscape();
        Then("ask about gold", () => ResourceInfoDialog.Create(ResourceType.Type.SC_ITEM).Show());
        ThenEscape();
        // An empty step between the escape and the tap, so that the shade of the dialog no longer
        // lies over the bars.
        Then("the shade goes", () => { });
        Then("tap the pearls", () => Tap("Bars/Pearls"), 0.2f);
        ThenSee("a word on them", () => Tip.StartsWith("Saves time"));
    }
}
