using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Shops;

/// <summary>Tells the player how many pearls are missing, with a button to the shop.</summary>
public sealed class OutOfPearlsDialog : Dialog
{
    [Bound] private SceneObject m_priceGroup = null!;

    public static OutOfPearlsDialog Create(int missing)
    {
        var dialog = GetInstance<OutOfPearlsDialog>(DialogAssets.Require(nameof(OutOfPearlsDialog)));
        MissingTile.Fill(dialog.m_priceGroup, [new Price(ResourceType.Type.HC, missing)]);
        return dialog;
    }

    /// <summary>Opens the shop's page for pearls. The purchase that needed them is cancelled.</summary>
    public void OkClicked()
    {
        while (DialogManager.Instance?.TopMostDialog is OutOfPearlsDialog or BuyMissingResourcesDialog)
            DialogManager.Instance.CloseCurrent();
        IAPShopDialog.OpenPearls("OutOfPearls");
    }
}
