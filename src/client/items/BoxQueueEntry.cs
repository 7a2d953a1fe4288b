using Zorth.Tables;

namespace Zorth.Meta;

/// <summary>A box that waits to be shown open: an owned one, or one that the server opened.</summary>
public sealed record BoxQueueEntry(InventoryBox? InventoryBox, ItemBoxRow? ItemBoxRow, uint? TransientID);
