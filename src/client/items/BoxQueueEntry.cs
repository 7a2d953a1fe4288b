using Zorth.Rules.Items;
using Zorth.Rules.Tables;

namespace Zorth.Client.Items;

/// <summary>A box that waits to be shown open: an owned one, or one that the server opened.</summary>
public sealed record BoxQueueEntry(InventoryBox? InventoryBox, ItemBoxRow? ItemBoxRow, uint? TransientID);
