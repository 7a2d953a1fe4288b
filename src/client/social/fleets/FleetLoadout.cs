/*
 * Shows one player, chosen by Prepare, with presence and loadout kept apart: ShowState sets the
 * icon, title and spinner, ShowLoadout the ship and its slots. OnEnable subscribes to both kinds
 * of event and then draws what is already known. Events about other players are ignored by
 * comparing their id with m_userID. The two halves meet in m_details.Active, which tells ShowState
 * whether a loadout is on display.
 */
using Zorth.Client.Battle.Sim;
using Zorth.Client.Items;
using Zorth.Client.Social.Friendships;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Client.Social.Fleets;

/// <summary>Shows the ship and fitted items of the other player in the fleet, and whether they are in the harbour, in a battle or offline.</summary>
public sealed class FleetLoadout : Behaviour
{
    [Bound] private ShipIcon m_ship = null!;
    [Bound] private SceneObject m_details = null!;
    [Bound] private SceneObject m_slots = null!;
    [Bound] private SceneObject m_emptySlot = null!;
    [Bound] private SceneObject m_loadingSpinner = null!;

    /// <summary>For the harbour, for a battle, and for offline.</summary>
    [Bound] private MultiImage m_fleetIcon = null!;
    [Bound] private TextLocalizer m_title = null!;
    /// <summary>
    /// The order is that of the state number in ShowState, which also picks the sprite of
    /// m_fleetIcon, so both must be changed together.
    /// </summary>
    private static readonly (string Text, Colour Colour)[] s_states =
        [("MI_IN_FLEET_TOGETHER", Colour.Parse("#0E5A50")), ("MI_IN_BATTLE", Colour.Parse("#8A4B00")), ("MI_PLAYER_OFFLINE", Colour.Parse("#A3342A"))];

    /// <summary>
    /// The objects made by the last ShowLoadout, placeholders included. They are kept so that the
    /// next call can destroy them.
    /// </summary>
    private readonly List<SceneObject> m_slotIcons = [];
    private uint m_userID;

    /// <summary>
    /// Only stores the id. Call it before the object is enabled, because OnEnable is what draws the
    /// player.
    /// </summary>
    public void Prepare(uint userID) => m_userID = userID;

    protected override void OnEnable()
    {
        this.Listen(FleetController.OnLoadoutStateChanged, ShowLoadout);
        this.Listen(SocialController.OnFriendOnline, (id, _) => ShowState(id));
        this.Listen(SocialController.OnFriendOffline, ShowState);
        // The other player may be a guild member instead of a friend.
        this.Listen(SocialController.OnGuildMemberOnline, (id, _) => ShowState(id));
        this.Listen(SocialController.OnGuildMemberOffline, ShowState);
        // Must come before ShowState, which reads this flag for the spinner. Otherwise the details
        // of an earlier showing would count as loaded.
        m_details.Active = false;
        ShowState(m_userID);
        if (FleetController.Instance?.LoadoutState is { } known)
            ShowLoadout(known.user_id, known.ship_item, known.ship_level, known.fitted_items);
    }

    private void ShowState(uint id)
    {
        if (id != m_userID)
            return;
        var entry = SocialController.Instance?.GetOnlineStatus(id);
        // No entry gives 2, offline; a map that is a battle gives 1; anything else, the harbour
        // included, gives 0.
        var state = entry == null ? 2 : PlayedMap.IsBattle(entry.map_idSpecified ? entry.map_id : null) ? 1 : 0;
        m_fleetIcon.SetSprite(state);
        (m_title.TextID, m_title.Text.Colour) = s_states[state];
        // The spinner turns only for a player who is online and whose loadout hasn't been shown
        // yet.
        m_loadingSpinner.Active = state < 2 && !m_details.Active;
    }

    private void ShowLoadout(uint userID, uint shipItem, uint shipLevel, List<LoadoutState.Slot> fitted)
    {
        // For another player or an unknown ship this leaves the display as it is, so a spinner
        // that is turning goes on.
        if (userID != m_userID || BaseItemRow.GetRow<ShipRow>(shipItem) is not { } ship)
            return;
        m_details.Active = true;
        m_loadingSpinner.Active = false;
        m_ship.Prepare(shipItem, shipLevel);
        foreach (var icon in m_slotIcons)
            icon.Destroy();
        m_slotIcons.Clear();
        foreach (var slot in ShipSlotsRow.GetSlotsForShip(ship.IDText))
        {
            // Goes through the ship's slots rather than the fitted items, so the row has one icon
            // per slot. If slots 0, 1 and 2 exist and only 0 and 2 are fitted, the middle one gets
            // a placeholder, as does an item without a row.
            if (fitted.Find(item => item.index == slot.Index) is not { } item || BaseItemRow.GetRow<ItemRow>((uint)item.item) is not { } row)
            {
                var empty = m_emptySlot.Copy(m_slots, "Free");
                empty.Active = true;
                m_slotIcons.Add(empty);
                continue;
            }
            var icon = ItemIcon.Create(row);
            icon.DisableDragging();
            icon.Object.SetParent(m_slots);
            m_slotIcons.Add(icon.Object);
        }
    }
}
