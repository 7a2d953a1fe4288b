/*
 * Spends more than there is and follows what the game offers instead. A small shortage is filled
 * for pearls and the purchase goes on; a large one leads to the pearl page and the purchase is
 * dropped. Spend notes in m_told which of its two callbacks ran, and the checks compare the whole
 * list, so a callback that ran twice or out of turn would be seen.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Meta.Shops;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Rules.Tables;

namespace Zorth.Scenes;

/// <summary>What is missing for a purchase is offered for pearls; who lacks those is led to them.</summary>
public sealed class ShopShortage : ShopScene
{
    private readonly List<string> m_told = [];

    /// <summary>
    /// Needs an open dialog, since ClickOk and the checks use it without asking for null.
    /// </summary>
    private static Dialog Top => DialogManager.Instance!.TopMostDialog!;

    private void Spend(params Price[] prices) => ZorthResources.Spend(() => m_told.Add("paid"), () => m_told.Add("left"), prices);

    private static void ClickOk() => Tap(Top.Object.Find("Ok")!);

    protected override void Visit()
    {
        // Short on both counts: 15350 - 12870 = 2480 items and 644 - 640 = 4 upgrades.
        Then("an upgrade, please", () => Spend(new Price(ResourceType.Type.SC_ITEM, 15350), new Price(ResourceType.Type.SC_UPGRADE_R2, 644)), 0.6f);
        Then("buy the rest", ClickOk, 0.4f);
        ThenSee("it goes on", () => m_told is ["paid"] && !DialogManager.Instance!.IsShowingDialog());
        // Adding i to R1 gives four enum values in a row. At 1200 each against at most 640, at
        // least 560 of each are missing, more than the pearls can cover.
        Then("a dear one", () => Spend([.. Enumerable.Range(0, 4).Select(i => new Price(ResourceType.Type.SC_UPGRADE_R1 + i, 1200))]), 0.6f);
        Then("more than there is", ClickOk, 0.6f);
        ThenSee("pearls are missing", () => Top is OutOfPearlsDialog);
        Then("to the pearls", ClickOk, 0.6f);
        ThenSee("there they are", () => m_told is ["paid", "left"] && Shop.Find("Pages/Pearls")!.ActiveInScene && !DialogManager.Instance!.IsShowingDialog());
        Then("more sugar", () => Tap(Shop.Find("Balances/Sugar/Add")!), 0.6f);
        ThenSee("heaps as large as there is room", () => Shop.Find("Pages/Supplies/Lower")!.ActiveInScene);
        Then("the smallest", () => Tap(Shop.Find("Pages/Supplies/Lower")!.Children[0].Find("Paper")!), 0.6f);
        Then("buy it", ClickOk, 0.5f);
        // Compared with the starting 3420 and 640, as neither spending above asked for sugar.
        ThenSee("it is there", () => ZorthResources.Get(ResourceType.Type.SC_CREW) > 3420 && ZorthResources.Get(ResourceType.Type.HC) < 640);
    }
}
