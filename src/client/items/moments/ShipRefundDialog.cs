/*
 * Explains a refund by a text and amounts: Create has Prepare choose the text and show either the
 * ship or the pieces given up, along with what the player gets.
 */
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Client.Items;

/// <summary>Shows what the player gets in place of a ship that they own already, or of its pieces.</summary>
public sealed class ShipRefundDialog : Dialog
{
    [Bound] private TextLocalizer m_description = null!;
    [Bound] private ShipIcon m_shipIcon = null!;
    [Bound] private PriceLabel m_sourceAmount = null!;
    [Bound] private PriceLabel m_destinationAmount = null!;

    public static ShipRefundDialog Create(ShipRefund message)
    {
        var dialog = GetInstance<ShipRefundDialog>(DialogAssets.Require(nameof(ShipRefundDialog)));
        dialog.Prepare(message);
        return dialog;
    }

    private void Prepare(ShipRefund message)
    {
        // Throws unless exactly one row has the id in the message.
        var ship = StaticData.Ships.Single(row => row.ID == message.ship_type_id);
        // Falls back to SC_ITEM when no resource is tied to this ship.
        var pieces = StaticData.Resources.FirstOrDefault(row => row.ShipID == ship.IDText)?.ResourceID ?? ResourceType.Type.SC_ITEM;
        var isOwned = InventoryController.Instance?.ContainsItem(ship.ID) == true;
        // A message without a source amount is about a whole ship. With one it is about pieces,
        // and whether the player owns the ship chooses between the two texts.
        var text = !message.src_amountSpecified ? "MI_REFUND_SHIP" : isOwned ? "MI_REFUND_OWNED_PIECES" : "MI_REFUND_EXTRA_PIECES";
        m_description.SetTextAndArguments(text, new LocalizedText(ship.Name));
        m_shipIcon.Prepare(ship);
        m_shipIcon.Object.Active = !message.src_amountSpecified;
        m_sourceAmount.Object.Active = message.src_amountSpecified;
        m_sourceAmount.Prepare(message.src_amount, pieces, overrideColor: true, largeIcon: true, showIconWhenZero: true);
        m_destinationAmount.Prepare(message.amount, message.resource, gain: true, overrideColor: true, largeIcon: true, showIconWhenZero: true);
    }
}
