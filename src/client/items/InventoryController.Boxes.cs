using Zorth.Client.Accounts;
using Zorth.Client.Net;
using Zorth.Client.Ui;
using Zorth.Proto;
using Zorth.Rules.Items;
using Zorth.Rules.Tables;

namespace Zorth.Client.Items;

public sealed partial class InventoryController
{
    private sealed class SeenUpgradeability : Dictionary<uint, bool>;

    private static SeenUpgradeability Seen => Account.Current.Get<SeenUpgradeability>();

    public static readonly ZorthEvent<OpenResult> OnOpened = new();

    /// <summary>Raised when the player has looked at a thing, so that its upgrade arrow can go.</summary>
    public static readonly ZorthEvent<InventoryItemBase> OnSeen = new();

    private readonly Queue<BoxQueueEntry> m_boxOpenQueue = new();
    private readonly Dictionary<uint, OpenResult> m_boxOpenQueueResults = [];
    private int m_boxOpenQueueSize;

    private void Enqueue(BoxQueueEntry entry)
    {
        m_boxOpenQueue.Enqueue(entry);
        m_boxOpenQueueSize++;
    }

    private void OnBoxOpened(Gacha.BoxOpened msg)
    {
        if (BaseItemRow.GetRow<ItemBoxRow>(msg.box_type_id) is { } row)
            Enqueue(new BoxQueueEntry(InventoryBox: null, row, msg.box_transient_idSpecified ? msg.box_transient_id : null));
    }

    private void OnOpenResult(OpenResult msg)
    {
        if (msg.box_transient_idSpecified)
            m_boxOpenQueueResults[msg.box_transient_id] = msg;
        OnOpened.Invoke(msg);
    }

    /// <summary>Asks the server to open an owned box. <see cref="OnOpened"/> is raised with its contents.</summary>
    public static void Open(uint box) => RealtimeConnection.Send(new OpenItem { transient_id = box });

    public OpenResult? GetAndRemoveBoxOpenQueueResult(uint transientId) => m_boxOpenQueueResults.Remove(transientId, out var result) ? result : null;

    protected override void OnUpdate()
    {
        if (m_boxOpenQueue.Count == 0)
        {
            m_boxOpenQueueSize = 0;
            return;
        }
        if (Account.Current is not { IsInHarbour: true, BlockNotifications: false } || DialogManager.Instance is not { } dialogs
            || dialogs.FindDialog(dialog => dialog is BoxOpeningDialog || dialog.Object.Name == "OfferDialog") != null)
            return;
        var entry = m_boxOpenQueue.Dequeue();
        var place = m_boxOpenQueueSize - m_boxOpenQueue.Count;
        // One that was opened from the store room meanwhile is gone.
        if (entry.InventoryBox is { } box && Items.ContainsKey(box.TemporaryID))
            Show(BoxOpeningDialog.Create(box, place, m_boxOpenQueueSize, entry.TransientID));
        else if (entry.ItemBoxRow is { } row)
            Show(BoxOpeningDialog.Create(row, place, m_boxOpenQueueSize, entry.TransientID));
        void Show(BoxOpeningDialog opening)
        {
            if (dialogs.TopMostDialog is { GivesChests: true })
                opening.Show();
            else
                opening.ShowInTurn();
        }
    }

    private static bool? IsUpgradable(InventoryItemBase thing) => thing switch
    {
        InventoryItem item => item.CanBeLeveledOrEvolved(true),
        InventoryPiece piece => piece.CanBeCombined(),
        InventoryShip ship => ship.CanBeLeveledUp(),
        _ => null,
    };

    /// <summary>Remembers which things can be upgraded now, so that only those that become upgradable later are pointed out.</summary>
    public void MarkUpgradableItems()
    {
        Seen.Clear();
        foreach (var thing in Items.Values)
        {
            if (IsUpgradable(thing) is { } upgradable)
                Seen[thing.TemporaryID] = upgradable;
        }
    }

    /// <summary>Notes that the player has looked at a thing, so that its possible upgrade isn't pointed out any more.</summary>
    public static void MarkSeen(InventoryItemBase thing)
    {
        if (IsUpgradable(thing) is not { } upgradable)
            return;
        Seen[thing.TemporaryID] = upgradable;
        OnSeen.Invoke(thing);
    }

    /// <summary>Whether a thing can be upgraded and could not when the player last looked.</summary>
    public static bool IsNewlyUpgradable(InventoryItemBase thing) => !Seen.GetValueOrDefault(thing.TemporaryID) && IsUpgradable(thing) == true;

    public bool CanSomeItemBeLeveledOrEvolved() => Items.Values.Any(IsNewlyUpgradable);
}
