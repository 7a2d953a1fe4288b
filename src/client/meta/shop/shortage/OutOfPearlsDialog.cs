using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Shops;

/// <summary>Tells how many pearls are missing, and leads to them.</summary>
public sealed class OutOfPearlsDialog : Dialog
{
    [Bound] private SceneObject m_priceGroup = null!;

    public static OutOfPearlsDialog Create(int missing)
    {
        var dialog = GetInstance<OutOfPearlsDialog>(DialogAssets.Require(nameof(OutOfPearlsDialog)));
        MissingTile.Fill(dialog.m_priceGroup, [new Price(ResourceType.Type.HC, missing)]);
        return dialog;
    }

    /// <summary>The player gives up for now what the pearls were needed for.</summary>
    public void OkClicked()
    {
        while (DialogManager.Instance?.TopMostDialog is OutOfPearlsDialog or BuyMissingResourcesDialog)
            DialogManager.Instance.CloseCurrent();
        IAPShopDialog.OpenPearls("OutOfPearls");
    }
}
