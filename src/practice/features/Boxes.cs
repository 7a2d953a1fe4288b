using Zorth.Proto;
using Zorth.Tables;

namespace Zorth.Practice;

/// <summary>Opens the player's boxes: each gives what its description shows.</summary>
public sealed class Boxes : Feature
{
    protected internal override void Start() => On<OpenItem>(message => Open(message.transient_id));

    private void Open(uint id)
    {
        var hold = Get<Hold>();
        var result = new OpenResult { box_transient_id = id };
        if (hold.Cargo.Find(id) is { } box && BaseItemRow.GetRow<ItemBoxRow>(box.Type) is { } row)
        {
            hold.Take(box);
            var loot = Chests.Open(World.Tables, row, hold.Means, Session.Dice);
            if (loot.Things.Count > 0)
                result.transient_id.AddRange(hold.Give(loot.Things).Select(thing => thing.Id));
            foreach (var resource in loot.Resources)
            {
                Get<Wallet>().Add(resource.Type, resource.Value);
                result.resources.Add(new Resource { type = resource.Type, amount = (uint)resource.Value });
            }
            Get<Wallet>().SendBalances();
        }
        // Also for a box that isn't there: the client waits for it.
        Send(result);
    }
}
