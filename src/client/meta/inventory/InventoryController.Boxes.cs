/*
 * Queues opened boxes for display and tracks which things can be upgraded. OnBoxOpened enqueues an
 * entry, and each update offers the front one to ShowBox until that accepts it. Results come by a
 * separate message and wait under their transient id until GetAndRemoveBoxOpenQueueResult takes
 * them.
 */
using Zorth.Proto;
using Zorth.Tables;

namespace Zorth.Meta;

public sealed partial class InventoryController
{
    /// <summary>
    /// Keyed by TemporaryID. A missing id reads as false, so a thing gained since the last look
    /// counts as news once it can be upgraded.
    /// </summary>
    private static readonly Dictionary<uint, bool> sm_seenUpgradeability = [];

    private readonly Queue<BoxQueueEntry> m_boxOpenQueue = new();
    private readonly Dictionary<uint, OpenResult> m_boxOpenQueueResults = [];
    private int m_boxOpenQueueSize;

    /// <summary>Shows a box that opens: the entry, its position and how many there are. False while another is on the screen.</summary>
    public static Func<BoxQueueEntry, int, int, bool>? ShowBox { get; set; }

    private void Enqueue(BoxQueueEntry entry)
    {
        m_boxOpenQueue.Enqueue(entry);
        m_boxOpenQueueSize++;
    }

    private void OnBoxOpened(Gacha.BoxOpened msg)
    {
        if (BaseItemRow.GetRow<ItemBoxRow>(msg.box_type_id) is { } row)
            Enqueue(new BoxQueueEntry(null, row, msg.box_transient_idSpecified ? msg.box_transient_id : null));
    }

    private void OnOpenResult(OpenResult msg)
    {
        if (msg.box_transient_idSpecified)
            m_boxOpenQueueResults[msg.box_transient_id] = msg;
    }

    public OpenResult? GetAndRemoveBoxOpenQueueResult(uint transientId) => m_boxOpenQueueResults.Remove(transientId, out var result) ? result : null;

    protected override void OnUpdate()
    {
        if (m_boxOpenQueue.Count == 0)
        {
            // Reset only once the queue is empty, so boxes that arrive during a run raise its
            // total instead of starting a new count.
            m_boxOpenQueueSize = 0;
            return;
        }
        // The entry leaves the queue only when ShowBox returns true; otherwise the next update
        // offers it again. With three queued and one already shown, the position is 3 - 2 + 1 = 2
        // of 3.
        if (ShowBox != null && ShowBox(m_boxOpenQueue.Peek(), m_boxOpenQueueSize - m_boxOpenQueue.Count + 1, m_boxOpenQueueSize))
            m_boxOpenQueue.Dequeue();
    }

    private static bool? IsUpgradable(InventoryItemBase thing) => thing switch
    {
        InventoryItem item => item.CanBeLeveledOrEvolved(true),
        InventoryPiece piece => piece.CanBeCombined(),
        InventoryShip ship => ship.CanBeLeveledUp(),
        _ => null,
    };

    /// <summary>Remembers what could be upgraded when the player last looked.</summary>
    public void MarkUpgradableItems()
    {
        sm_seenUpgradeability.Clear();
        foreach (var thing in Items.Values)
        {
            if (IsUpgradable(thing) is { } upgradable)
                sm_seenUpgradeability[thing.TemporaryID] = upgradable;
        }
    }

    /// <summary>Something can be upgraded that could not when the player last looked.</summary>
    public bool CanSomeItemBeLeveledOrEvolved() =>
        Items.Values.Any(thing => !sm_seenUpgradeability.GetValueOrDefault(thing.TemporaryID) && IsUpgradable(thing) == true);
}
