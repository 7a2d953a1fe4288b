using Zorth.Rules.Items;
using Zorth.Rules.Tables;

namespace Zorth.Client.Items;

/// <summary>A box whose opening is still to be shown: either an owned one, or one that the server has opened already.</summary>
public sealed record BoxQueueEntry(InventoryBox? InventoryBox, ItemBoxRow? ItemBoxRow, uint? TransientID);
