using Zorth.Client.Net;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Items;
using Zorth.Rules.Tables;

namespace Zorth.Client.Items;

// Skins: a skin is marked as equipped before the server answers; if it refuses, the marks are restored.
public sealed partial class InventoryController
{
    /// <summary>Raised when the server has answered a request to equip or remove a skin.</summary>
    public static readonly ZorthEvent<EquipSkinResult> OnSkinEquipped = new();

    private List<Item> m_marksBefore = [];

    /// <summary>Equips a skin on its ship, or removes it.</summary>
    public void EquipSkin(InventoryItem skin, bool isRemoved)
    {
        if (skin.BaseData is not ShipSkinsRow row)
            return;
        var worn = ShipSkinsUtils.GetAppliedSkinAsInventoryItem(row.ShipType);
        var request = new EquipSkin { skin_id = row.ID, ship_id = ShipSkinsUtils.GetShipId(row.ShipType), is_remove = isRemoved, new_skin_item_id = skin.TemporaryID };
        if (worn != null)
            request.curr_skin_item_id = worn.TemporaryID;
        RealtimeConnection.Send(request);
        var skins = ShipSkinsUtils.GetAllSkinsFromInventoryForShip(row.ShipType);
        m_marksBefore = [.. skins.Select(owned => Marked(owned, owned.PowerScore))];
        ShowExpected(skins.Select(owned => Marked(owned, owned == skin && !isRemoved ? 1u : 0)));
    }

    private static Item Marked(InventoryItem skin, uint mark) => new() { transient_id = skin.TemporaryID, type = skin.TypeID, context = skin.Context, index = skin.Index, power_score = mark };

    private void OnEquipSkinResult(EquipSkinResult msg)
    {
        if (!msg.is_success)
        {
            Log.Warning($"The paint {msg.skin_id} can't go on the ship {msg.ship_id}");
            ShowExpected(m_marksBefore.Where(owned => Items.ContainsKey(owned.transient_id)));
        }
        m_marksBefore = [];
        OnSkinEquipped.Invoke(msg);
    }
}
