using Zorth.Client.Items;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Shops;

/// <summary>Sells pieces of a ship for real money.</summary>
public sealed class ShipPieceShopDialog : Dialog
{
    /// <summary>The rarity whose colour the first pack has. Each further pack has the colour of the next rarity.</summary>
    private const int FirstRarity = 2;

    [Bound] private TextLocalizer m_name = null!;
    [Bound] private SceneObject m_layoutRoot = null!;
    [Bound] private SceneObject m_iapTemplate = null!;

    /// <summary>Whether a resource is pieces of a ship that this dialog sells.</summary>
    public static bool Sells(ResourceType.Type resource) => StaticData.Resources.SingleOrDefault(row => row.ResourceID == resource) is { ShipID: { Length: > 0 }, IAPs.Count: > 0 };

    public static ShipPieceShopDialog Create(ResourceType.Type resource)
    {
        var row = StaticData.Resources.Single(row => row.ResourceID == resource);
        var dialog = GetInstance<ShipPieceShopDialog>(DialogAssets.Require(nameof(ShipPieceShopDialog)));
        dialog.m_name.TextID = StaticData.Ships.Single(ship => ship.IDText == row.ShipID).Name;
        dialog.m_layoutRoot.DestroyChildren();
        foreach (var (i, id) in row.IAPs.Index())
        {
            var entry = dialog.m_iapTemplate.Copy(dialog.m_layoutRoot);
            entry.Active = true;
            entry.Require<ShipPieceShopPurchasable>().Prepare((uint)id, ItemInfoDialog.GetRarityColor(FirstRarity + i));
        }
        return dialog;
    }
}
