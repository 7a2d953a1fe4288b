/*
 * Runs the shipyard's page of skins, which hides other parts of the shipyard while it is enabled
 * and brings them back when it is disabled. List rebuilds the rows from the inventory, then
 * ShowOnShip passes the previewed and applied skins to FittingShip. Changes of ship, item updates
 * and previews all end in List, which reads m_previewed, so that must be set first. EquipSkin only
 * passes the request on; the rows change when an item update arrives.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Items;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Items;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Shipyard;

/// <summary>Lists the player's skins for the selected ship. Each can be previewed, applied and removed.</summary>
public sealed class InventorySkinsAreaView : Behaviour
{
    [Bound] private InventorySkinItemView m_inventorySkinItemPrefab = null!;
    [Bound] private SceneObject m_grid = null!;
    [Bound] private SceneObject m_noSkinsTextContainer = null!;
    [Bound] private TextLocalizer m_shipName = null!;
    [Bound] private SceneObject m_lookedAt = null!;
    [Bound] private TextLocalizer m_lookedAtName = null!;
    [Bound] private List<SceneObject> m_hidden = [];
    /// <summary>
    /// Holds the parts that were active when Clear hid them, so that a part which was hidden
    /// already stays hidden after the page closes.
    /// </summary>
    private readonly List<SceneObject> m_partsToShowAgain = [];
    private GameObjectPool m_inventorySkinItemPool = null!;
    /// <summary>
    /// The TemporaryID of the previewed skin, or null. It outlasts a change of ship while the page
    /// is open.
    /// </summary>
    private uint? m_previewed;

    private static ShipRow? Ship => FittingShip.Instance?.CurrentShipRow;

    [Door("paints")]
    private static void OpenSkins()
    {
        if (!StaticData.IsUnlocked(Unlock.Bit.SKINS, (int)Captain.Level))
        {
            FeatureLockedDialog.Create().PrepareSkins().Show();
            return;
        }
        Doors.Open("shipyard");
        Scenes.FindOne<InventorySkinsAreaView>(true)?.Open();
    }

    public void Open()
    {
        // The shipyard may not have prepared its list of ships yet, and can't do so while this page hides it.
        if (Ship == null)
            ShipsArea.Instance?.Prepare(null);
        Object.Active = true;
    }

    public void Close() => Object.Active = false;

    protected override void OnCreate() => m_inventorySkinItemPool = new GameObjectPool(m_inventorySkinItemPrefab.Object, 5);

    protected override void OnEnable()
    {
        this.Listen(FittingShip.OnCurrentShipChanged, ShipChanged);
        this.Listen(InventoryController.OnItemUpdate, ItemUpdated);
        this.Listen(InventoryController.OnAdd, ItemUpdated);
        this.Listen(InventoryController.OnSkinEquipped, SkinEquipped);
        Clear();
        m_previewed = null;
        List();
        Account.Current.OnEntered.Invoke(TutorialRow.Trigger.ENTER_SKIN_TAB);
    }

    protected override void OnDisable()
    {
        // This must come before ShowLevelUp, because the loop restores old states and could
        // overwrite what that call decides.
        foreach (var part in m_partsToShowAgain)
            part.Active = true;
        m_partsToShowAgain.Clear();
        // Another ship may be selected by now, so the button to upgrade is updated.
        FittingShip.Instance?.ShowLevelUp();
        m_previewed = null;
        FittingShip.Instance?.ShowSkin(null);
        FittingShip.Instance?.ShowSkinPots(false, null, null);
    }

    /// <summary>Hides the shipyard's own buttons.</summary>
    private void Clear()
    {
        // The active parts are collected before the loop switches them off, or none would be
        // found. Clear runs again when the ship changes, and the test with Contains then keeps a
        // part from being listed twice.
        m_partsToShowAgain.AddRange(m_hidden.Where(part => part.Active && !m_partsToShowAgain.Contains(part)));
        foreach (var part in m_hidden)
            part.Active = false;
    }

    private void ShipChanged(InventoryShip ship, ShipRow row)
    {
        Clear();
        List();
    }

    private void ItemUpdated(InventoryItemBase item)
    {
        if (item.Context == InventoryItemBase.Skins)
            List();
    }

    private static void SkinEquipped(EquipSkinResult msg)
    {
        // Removing a skin also succeeds with this message, but doesn't count as applying one for
        // the tutorial.
        if (msg is { is_success: true, is_remove: false })
            Account.Current.OnEntered.Invoke(TutorialRow.Trigger.SKIN_APPLIED);
    }

    private void List()
    {
        if (Ship is not { } ship)
            return;
        // The loop goes over a copy, since freeing an entry can change the grid's children.
        foreach (var entry in m_grid.Children.ToArray())
            m_inventorySkinItemPool.Free(entry, true);
        var skins = ShipSkinsUtils.GetAllSkinsFromInventoryForShip(ship.IDText);
        m_noSkinsTextContainer.Active = skins.Count == 0;
        m_shipName.SetTextAndArguments(ship.Name);
        foreach (var skin in skins)
        {
            var entry = m_inventorySkinItemPool.Alloc();
            entry.SetParent(m_grid);
            entry.Active = true;
            entry.Require<InventorySkinItemView>().Initialize(this, skin, skin.TemporaryID == m_previewed);
        }
        ShowOnShip(ship);
    }

    private void ShowOnShip(ShipRow ship)
    {
        var applied = ShipSkinsUtils.GetAppliedSkinFromInventory(ship.IDText);
        // A preview counts only if its item is still in the inventory and its skin fits this ship.
        // After previewing on ship A and selecting B, this is null and B shows its applied skin;
        // back on A, the preview returns.
        var previewed = m_previewed is { } id && InventoryController.Instance?.Items.GetValueOrDefault(id)?.BaseData is ShipSkinsRow row && row.ShipType == ship.IDText ? row : null;
        m_lookedAt.Active = previewed != null;
        if (previewed != null)
            m_lookedAtName.SetTextAndArguments(previewed.Name);
        FittingShip.Instance?.ShowSkin(previewed);
        FittingShip.Instance?.ShowSkinPots(true, previewed ?? applied, applied);
    }

    /// <summary>Shows a skin on the ship, or the applied one again if it was previewed already. The server isn't told.</summary>
    public void Preview(InventoryItem skin)
    {
        // With 7 previewed, a click on 7 gives null and a click on 9 gives 9. List then updates
        // the highlights and the ship together.
        m_previewed = m_previewed == skin.TemporaryID ? null : skin.TemporaryID;
        List();
    }

    public void EquipSkin(InventoryItem skin, bool isRemoved) => InventoryController.Instance?.EquipSkin(skin, isRemoved);
}
