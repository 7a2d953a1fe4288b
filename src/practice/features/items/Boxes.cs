using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>Opens the player's boxes, and gives what is in them.</summary>
public sealed class Boxes : Feature
{
    protected internal override void Start() => On<OpenItem>(message => Open(message.transient_id));

    private void Open(uint id)
    {
        var inventory = Get<PlayerInventory>();
        var result = new OpenResult { box_transient_id = id };
        if (inventory.State.Find(id) is { } box && BaseItemRow.GetRow<ItemBoxRow>(box.Type) is { } row)
        {
            inventory.Remove(box);
            Report(QuestTrigger.Trigger.OPEN_ITEM, 1, row.IDText);
            inventory.GiveLoot(ChestContents.Draw(World.Tables, row.ContentDescription, inventory.Progress, Session.Random), result.transient_id, result.resources);
        }
        else
        {
            var removed = new RemoveInventory();
            removed.items.Add(new Item { transient_id = id });
            Send(removed);
        }
        // Also for a box that the player doesn't have: the client waits for the result.
        Send(result);
    }
}
