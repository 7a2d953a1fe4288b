using Zorth.Client.Accounts;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Rules.Prices;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Shops;

/// <summary>Offers to buy missing resources for pearls, and then goes on with what they are needed for.</summary>
public sealed class BuyMissingResourcesDialog : Dialog
{
    [Bound] private TextLocalizer m_title = null!;
    [Bound] private SceneObject m_header = null!;
    [Bound] private SceneObject m_footer = null!;
    [Bound] private TextLocalizer m_buttonText = null!;
    [Bound] private SceneObject m_priceGroup = null!;
    [Bound] private PriceLabel m_cost = null!;
    private Action? m_okHandler;
    private int m_neededHC;

    [Door("shortage")]
    private static void Offer(Shortage shortage)
    {
        if (!DialogManager.Instance.IsAlive())
        {
            shortage.Closed?.Invoke();
            return;
        }
        Dialog dialog = shortage.Missing switch
        {
            [{ Type: ResourceType.Type.HC, Value: var pearls }] => OutOfPearlsDialog.Create(pearls),
            [{ Type: var pieces }] when ShipPieceShopDialog.Sells(pieces) => ShipPieceShopDialog.Create(pieces),
            _ => Create(shortage.GoOn, true, 0, shortage.Missing),
        };
        dialog.SetClose(() => shortage.Closed?.Invoke());
        dialog.Show();
    }

    /// <param name="missingResources">Whether the resources are missing for a purchase. Otherwise the player just buys some.</param>
    /// <param name="discount">The discount as a share of the price.</param>
    public static BuyMissingResourcesDialog Create(Action? okHandler, bool missingResources, float discount, IReadOnlyList<Price> missing)
    {
        var dialog = GetInstance<BuyMissingResourcesDialog>(DialogAssets.Require(nameof(BuyMissingResourcesDialog)));
        dialog.m_okHandler = okHandler;
        dialog.m_header.Active = dialog.m_footer.Active = missingResources;
        dialog.m_title.TextID = missingResources ? "MT_BUY_MISSING_RESOURCES" : "MT_BUY_RESOURCES";
        dialog.m_buttonText.TextID = missingResources ? "MB_BUY_AND_GO_ON" : "MB_BUY";
        MissingTile.Fill(dialog.m_priceGroup, missing);
        // The price of each resource is rounded up separately.
        dialog.m_neededHC = missing.Sum(price => HardCurrency.ConvertToHC(discount, price));
        dialog.m_cost.Prepare(new Price(ResourceType.Type.HC, dialog.m_neededHC), overrideColor: true);
        return dialog;
    }

    public void OkClicked()
    {
        var lack = m_neededHC - ZorthResources.Get(ResourceType.Type.HC);
        if (lack > 0)
        {
            OutOfPearlsDialog.Create(lack).Show();
            return;
        }
        m_okHandler?.Invoke();
        Pop();
    }
}
