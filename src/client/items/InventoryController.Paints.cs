/*
 * Sends the request to paint a ship and shows the outcome before the server has answered. Paint
 * keeps the old marks, then passes items with new marks to Show; OnEquipSkinResult either drops
 * the old marks or shows them again, and raises OnPainted in both cases.
 */
using Zorth.Client.Net;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Items;
using Zorth.Rules.Tables;

namespace Zorth.Client.Items;

// Paints: marked as worn at once; a refusal restores the marks.
public sealed partial class InventoryController
{
    /// <summary>The server has painted a ship, or would not.</summary>
    public static readonly ZorthEvent<EquipSkinResult> OnPainted = new();

    /// <summary>
    /// The marks from before the pending request; empty once an answer has come.
    /// </summary>
    private List<Item> m_marksBefore = [];

    /// <summary>Puts a paint on its ship, or takes it off.</summary>
    public void Paint(InventoryItem paint, bool isRemoved)
    {
        if (paint.BaseData is not ShipSkinsRow row)
            return;
        var worn = ShipSkinsUtils.GetAppliedSkinAsInventoryItem(row.ShipType);
        var request = new EquipSkin { skin_id = row.ID, ship_id = ShipSkinsUtils.GetShipId(row.ShipType), is_remove = isRemoved, new_skin_item_id = paint.TemporaryID };
        if (worn != null)
            request.curr_skin_item_id = worn.TemporaryID;
        RealtimeConnection.Send(request);
        var pots = ShipSkinsUtils.GetAllSkinsFromInventoryForShip(row.ShipType);
        // Taken before Show passes on the new marks, as a refusal needs the old values.
        m_marksBefore = [.. pots.Select(pot => Marked(pot, pot.PowerScore))];
        // The mark travels in power_score. Putting on the second of three paints gives 0, 1, 0;
        // taking it off gives 0 for all.
        Show(pots.Select(pot => Marked(pot, pot == paint && !isRemoved ? 1u : 0)));
    }

    private static Item Marked(InventoryItem pot, uint mark) => new() { transient_id = pot.TemporaryID, type = pot.TypeID, context = pot.Context, index = pot.Index, power_score = mark };

    private void OnEquipSkinResult(EquipSkinResult msg)
    {
        if (!msg.is_success)
        {
            Log.Warning($"The paint {msg.skin_id} can't go on the ship {msg.ship_id}");
            // Paints that have left the inventory since the request are skipped.
            Show(m_marksBefore.Where(pot => Items.ContainsKey(pot.transient_id)));
        }
        m_marksBefore = [];
        OnPainted.Invoke(msg);
    }
}
