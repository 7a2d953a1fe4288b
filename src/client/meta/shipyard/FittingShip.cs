/*
 * Fills the shipyard's middle from one chosen ship and lets items be dropped on it. Prepare stores
 * the ship and its row together, then sets up slots, hull, stats and upgrade price from them; the
 * other methods read that stored pair. The model stands on the berth of the harbour's
 * ShipyardView, not below this component, so it is switched on and off separately. A weapon is
 * attached to the hull, so LoadShip has to come before LoadWeapon. Slots report back through
 * OnSlotUpdate, which renews the stats and may change the visible weapon.
 */
using System.Collections;
using Zorth.Client.Accounts;
using Zorth.Client.Items;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Rules.Items;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Shipyard;

/// <summary>The middle of the shipyard's screen: the selected ship with its stats and slots. Items can be dropped on it.</summary>
public sealed class FittingShip : SingletonBehaviour<FittingShip>, IDrop
{
    /// <summary>
    /// Prefab that LoadShip falls back to when the prefab named in the ship's row can't be loaded.
    /// </summary>
    private const string DefaultShip = "ships/Shooter";

    public static readonly ZorthEvent OnItemFitted = new();
    public static readonly ZorthEvent<InventoryShip, ShipRow> OnCurrentShipChanged = new();

    [Bound] private InventoryArea m_inventoryArea = null!;
    [Bound] private TextLocalizer m_name = null!;
    [Bound] private TextLocalizer m_level = null!;
    [Bound] private Slots m_slots = null!;
    [Bound] private GearScoreLabel m_gearScore = null!;
    [Bound] private Stat m_health = null!;
    [Bound] private Stat m_defence = null!;
    [Bound] private Stat m_speed = null!;
    [Bound] private Stat m_agility = null!;
    [Bound] private Stat m_agilityTurret = null!;
    [Bound] private SceneObject m_maxLevelText = null!;
    [Bound] private SceneObject m_levelUpButton = null!;
    [Bound] private PriceLabel m_levelUpPriceLabel = null!;
    [Bound] private SceneObject m_levelUpNotification = null!;
    [Bound] private ControlGroup m_activateShipButton = null!;
    [Bound] private ShipsArea m_shipsArea = null!;
    [Bound] private ShipyardShipRotate m_turn = null!;

    // The ship itself is an object in the harbour.
    private ShipyardView? m_shipyard3D;
    /// <summary>
    /// Null until LoadShip has made the first hull. OnEnable, Prepare and LoadNext take null as the
    /// sign that the model has still to be made.
    /// </summary>
    private SceneObject? m_hull;
    private SceneObject? m_weapon;
    private InventoryShip? m_currentShip;
    /// <summary>The item that each slot last had, to notice a new one.</summary>
    private readonly Dictionary<int, InventoryItemBase?> m_inSlots = [];

    public InventoryShip? CurrentShip => m_currentShip;

    /// <summary>
    /// Set together with m_currentShip in Prepare, so the row belongs to the ship that is shown.
    /// </summary>
    public ShipRow? CurrentShipRow { get; private set; }

    protected override void OnCreate()
    {
        base.OnCreate();
        m_shipyard3D = Scenes.FindOne<ShipyardView>(true);
        m_turn.ShipRoot = m_shipyard3D?.Berth;
    }

    protected override void OnEnable()
    {
        ShowShip(true);
        // Covers a ship that was prepared but has no hull yet, as when the view was closed before
        // LoadNext had finished.
        if (m_hull == null && m_currentShip != null)
            StartRoutine(LoadNext());
        this.Listen(InventoryController.OnItemUpdate, ItemUpdated);
        this.Listen(ZorthResources.OnChanged, ResourceChanged);
        EvaluateLevelUp();
    }

    protected override void OnDisable()
    {
        // The model is an object of the harbour and wouldn't vanish with this view, so it is
        // hidden explicitly.
        ShowShip(false);
    }

    private void ShowShip(bool show)
    {
        if (m_shipyard3D.IsAlive())
            m_shipyard3D.Object.Active = show;
    }

    private void ItemUpdated(InventoryItemBase item)
    {
        // For the shown ship everything is prepared again, hull and slots included, and
        // OnCurrentShipChanged is raised again.
        if (item == m_currentShip)
            Prepare(m_currentShip!);
    }

    private void ResourceChanged(ResourceType.Type type) => EvaluateLevelUp();

    /// <summary>
    /// Without a ship the comparison is null == true, which is false, so the notification is
    /// hidden.
    /// </summary>
    private void EvaluateLevelUp() => m_levelUpNotification.Active = m_currentShip?.CanBeLeveledUp() == true;

    public void Prepare(InventoryShip ship)
    {
        var row = ship.ShipData;
        (m_currentShip, CurrentShipRow) = (ship, row);
        m_name.SetTextAndArguments(row.Name);
        m_level.SetTextAndArguments("MT_LEVEL", ship.Level);
        m_slots.Prepare(ship, row, OnSlotUpdate);
        // Recorded after the slots are filled, so that items already in them count as known and
        // don't make OnSlotUpdate swap the weapon. Clearing also drops indexes that only the
        // previous ship had.
        m_inSlots.Clear();
        foreach (var slot in m_slots.ItemSlots)
            m_inSlots[slot.Index] = slot.Item?.Item;
        // The first time in the next frame, since opening the shipyard takes long enough.
        if (m_hull == null && IsOn)
            StartRoutine(LoadNext());
        else
            LoadShip();
        ShowStats();
        ShowIfActive();
        if (ShipLevelRow.GetLevelsForShip(row.IDText).Find(level => level.Level == ship.Level) is { } price)
            m_levelUpPriceLabel.Prepare(price.UpgradeCost, price.UpgradeCurrency, overrideColor: true);
        ShowLevelUp();
        // Comes last, so that listeners find the ship, its row, slots and stats in place. The
        // first hull may still be missing, since LoadNext makes it a frame later.
        OnCurrentShipChanged.Invoke(ship, row);
    }

    /// <summary>Shows the button to upgrade the ship, or a text that it has the highest level.</summary>
    public void ShowLevelUp()
    {
        // Null matches neither pattern, so without a ship both the button and the text are hidden.
        m_levelUpButton.Active = m_currentShip is { IsMaxLevel: false };
        m_maxLevelText.Active = m_currentShip is { IsMaxLevel: true };
        EvaluateLevelUp();
    }

    private IEnumerator LoadNext()
    {
        yield return null;
        // Each Prepare before the first hull starts a routine of its own, so several may be
        // waiting. The first one makes the hull from the row stored last, and the others find it
        // here and do nothing.
        if (m_hull == null)
            LoadShip();
    }

    private void LoadShip()
    {
        if (m_shipyard3D?.Berth.Object is not { } berth || CurrentShipRow is not { } row)
            return;
        // Walks over a copy, since destroying a child changes the collection of children. This
        // removes the old hull along with the weapon attached to it.
        foreach (var child in berth.Children.ToArray())
            child.DestroyNow();
        // The old weapon went with the old hull, so the reference is dropped before
        // LoadFirstWeapon sets a new one.
        m_weapon = null;
        // If neither prefab loads, m_hull is null, the next steps are skipped, and LoadWeapon
        // attaches nothing.
        m_hull = (ResourcesCache.Load<SceneObject>(row.Prefab) ?? ResourcesCache.Load<SceneObject>(DefaultShip))?.CopyDetached();
        m_hull?.SetParent(berth);
        m_hull?.GetInChildren<ShipSkinHelperComponent>(true)?.Initialize(row);
        m_hull?.ForceLODInAllChildren(0);
        LoadFirstWeapon();
    }

    /// <summary>Shows the ship with a skin; null for the applied one.</summary>
    public void ShowSkin(ShipSkinsRow? skin)
    {
        if (!m_hull.IsAlive() || m_hull.GetInChildren<ShipSkinHelperComponent>(true) is not { } hull)
            return;
        // A given skin wins, then the applied one. If there is neither, the hull gets its default
        // look.
        if ((skin ?? ShipSkinsUtils.GetAppliedSkinFromInventory(CurrentShipRow?.IDText)) is { } shown)
            hull.ApplySkin(shown.Texture);
        else
            hull.ResetToDefaultSkin();
    }

    /// <summary>Shows paint pots beside the ship, in the colours of the shown and the applied skin.</summary>
    public void ShowSkinPots(bool show, ShipSkinsRow? shown, ShipSkinsRow? worn)
    {
        // When the applied skin is also the shown one, the second colour is null, so the same
        // colour isn't passed twice.
        if (m_shipyard3D.IsAlive())
            m_shipyard3D.ShowSkinPots(show, ShipSkinHelperComponent.ColourOf(shown?.Texture), worn == shown ? null : ShipSkinHelperComponent.ColourOf(worn?.Texture));
    }

    private void ShowStats()
    {
        if (m_currentShip is not { } ship)
            return;
        m_gearScore.Prepare(ship);
        m_health.Prepare(ship, Stat.StatType.HIT_POINTS);
        m_defence.Prepare(ship, Stat.StatType.DEFENCE);
        m_speed.Prepare(ship, Stat.StatType.SPEED);
        m_agility.Prepare(ship, Stat.StatType.AGILITY);
        m_agilityTurret.Prepare(ship, Stat.StatType.TURRET_ANGULAR_VELOCITY);
    }

    /// <summary>
    /// No ship or no inventory gives a null row, which LoadWeapon treats as a request to show no
    /// weapon.
    /// </summary>
    private void LoadFirstWeapon() => LoadWeapon(m_currentShip == null ? null : InventoryController.Instance?.GetFirstWeapon(m_currentShip.Context));

    private void LoadWeapon(ItemRow? row)
    {
        if (m_weapon.IsAlive())
            m_weapon.DestroyNow();
        // The previous weapon is already gone here, so a null row or a missing hull leaves the
        // ship without one.
        m_weapon = row == null || !m_hull.IsAlive() ? null : ShipFigure.LoadWeapon(row.Prefab, m_hull);
        m_weapon?.ForceLODInAllChildren(0);
    }

    private void OnSlotUpdate(ItemSlot slot)
    {
        if (!this.IsAlive() || !IsOn)
            return;
        ShowStats();
        // Shows the weapon that was just fitted, even if it isn't the first one.
        var before = m_inSlots.GetValueOrDefault(slot.Index);
        // The new item is stored before the test, which therefore needs the copy in "before". If a
        // slot goes from empty to an aimed weapon, the two differ and the weapon is loaded; if the
        // same weapon is reported again, they are equal and the model stays.
        m_inSlots[slot.Index] = slot.Item?.Item;
        if (slot.Item is ItemIcon icon && icon.Item != before && icon.Item is InventoryItem { IsAimed: true })
            LoadWeapon(icon.ItemData);
    }

    public void Upgrade()
    {
        if (m_currentShip != null)
            UpgradeShipDialog.Create(m_currentShip).Show();
    }

    public void SetAsActiveShip()
    {
        if (m_currentShip != null)
            m_shipsArea.SetActiveShip(m_currentShip.Context, false);
    }

    /// <summary>Disables the button that makes the ship the active one if it is that already.</summary>
    public void ShowIfActive() => UIUtils.SetInteractable(m_activateShipButton, m_currentShip?.Context != InventoryController.Instance?.ActiveShip);

    /// <summary>Fits an item that is dropped on the ship to a free slot. An item that comes from a slot goes to the inventory.</summary>
    public void OnDrop(PointerEvent e)
    {
        if (m_currentShip == null || Draggable.GetDragged<BaseItemIcon>(e) is not { Item: { } item } icon)
            return;
        // An item in one of these contexts isn't fitted, but handed to the inventory's first empty
        // slot.
        if (item.Context is >= 0 or InventoryItemBase.Nowhere)
        {
            m_inventoryArea.DropToFirstEmptySlot(icon);
            return;
        }
        // The first slot that is both empty and suitable wins, so the order of ItemSlots decides
        // between several. Suitable slots that are all taken lead to the refusal too.
        if (m_slots.ItemSlots.FirstOrDefault(slot => slot.Item == null && item.CanBeFittedTo(slot.Slot)) is not { } free)
        {
            ShipyardErrorDialog.Refuse(icon, (dialog, category) => dialog.PrepareSlotsFull(category, icon));
            return;
        }
        // Has to be checked before the drop, and against the very slot that was chosen. Icons
        // other than ItemIcon skip it.
        if (icon is ItemIcon own && ItemSlot.WouldViolateChargeBackReflectiveMix(own, free))
        {
            ShipyardErrorDialog.Create().PrepareChargeBackReflectiveExclusive(icon).Show();
            return;
        }
        free.Drop(icon);
        // Reached only after a drop into a slot; refused items and those sent to the inventory
        // return earlier.
        OnItemFitted.Invoke();
    }
}
