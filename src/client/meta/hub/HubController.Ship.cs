/*
 * Shows the player's active ship in the harbour, with its name, level, slots, skin and first
 * weapon. The listeners registered in ListenToOwnShip feed two fields: m_activeShipindex, the
 * ship's index in the inventory, and m_playerBoat, the boat in the scene. These can arrive in
 * either order, so PrepareShip and UpdateWeapon each check what is there and run again on later
 * events. The code also delays the popup for a new gear score until celebrations are over, and
 * starts and ends the tutorial about skins.
 */
using System.Collections;
using Zorth.Client.Accounts;
using Zorth.Client.Adverts;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Items;
using Zorth.Client.Net;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Items;
using Quaternion = System.Numerics.Quaternion;
using Vector3 = System.Numerics.Vector3;

namespace Zorth.Client.Meta.Hub;

public sealed partial class HubController
{
    private const uint TutorialSkin = 600005;
    private const uint SkinTutorialLevel = 6;

    /// <summary>Dialogs with an animation for a change of the ship. The ship's new power is shown after they have closed, or after so many seconds at most.</summary>
    private static readonly (string Dialog, float Longest)[] s_celebrations = [("ItemEvolvedDialog", 3.3f), ("ItemLevelUpDialog", 3.1f), ("ShipLevelUpDialog", 3.1f)];

    [Bound] private SceneObject m_slotsRoot = null!;
    [Bound] private Slots m_slots = null!;
    [Bound] private TextLocalizer m_shipName = null!;

    [Bound] private SceneObject? m_cameraRoot;
    private PlayerBoat? m_playerBoat;

    // None before the server has named the active ship.
    private int m_activeShipindex = -1;

    private void ListenToOwnShip()
    {
        this.Listen(InstanceController.OnBoatAdded, OnBoatAdded);
        this.Listen(InstanceController.OnBoatRemoved, OnBoatRemoved);
        this.Listen(InventoryController.OnActiveShipChange, ActiveShipChanged);
        this.Listen(InventoryController.OnNewInventory, PrepareShip);
        this.Listen(InventoryController.OnAdd, ItemChanged);
        this.Listen(InventoryController.OnRemove, ItemChanged);
        this.Listen(InventoryController.OnItemUpdate, ItemChanged);
        this.Listen(InventoryController.OnItemMoved, ItemMoved);
        this.Listen(InventoryController.OnGearScoreChanged, GearScoreChanged);
        this.Listen(InstanceController.OnActiveBoatChanged, ActiveBoatChanged);
        this.Listen(Captain.OnCaptainLevelChanged, CaptainLevelChanged);
        this.Listen(InventoryController.OnSkinEquipped, SkinEquipped);
    }

    private void OnBoatAdded(Boat boat)
    {
        if (boat is not PlayerBoat own)
            return;
        m_playerBoat = own;
        // The boat's place comes from m_ship alone: its own position updates are switched off, and
        // it is attached without offset or rotation.
        own.DisablePositionUpdate = true;
        own.Object.SetParent(m_ship);
        own.Transform.LocalPosition = Vector3.Zero;
        own.Transform.LocalRotation = Quaternion.Identity;
        if (own.Get<WaterSurfaceFollower>() is { } follower)
            (follower.ExtraTarget, follower.UseAccurateWater) = (m_cameraRoot, true);
        own.SetSkin();
        // UpdateWeapon works on m_playerBoat, so the field has to be set by now.
        UpdateWeapon();
    }

    private void OnBoatRemoved(Boat boat)
    {
        // Removals of other boats are reported here too and must leave the shown ship alone.
        if (boat != m_playerBoat)
            return;
        m_ship.DestroyChildren();
        m_playerBoat = null;
    }

    private void ActiveShipChanged(int index)
    {
        m_activeShipindex = index;
        PrepareShip();
    }

    private void ItemChanged(InventoryItemBase item)
    {
        // An item's Context is the index of the ship that carries it, or a special value such as
        // Skins. The first test keeps the initial -1 from matching an item's context.
        if (m_activeShipindex >= 0 && item.Context == m_activeShipindex)
            PrepareShip();
        else if (item.Context == InventoryItemBase.Skins && m_playerBoat.IsAlive())
            m_playerBoat.SetSkin();
    }

    private void ItemMoved(int oldContext, int oldIndex, InventoryItemBase item)
    {
        // Either side counts: a weapon taken off has the active ship as its old context, a newly
        // fitted one as its present context.
        if (oldContext == m_activeShipindex || item.Context == m_activeShipindex)
            UpdateWeapon();
    }

    private void ActiveBoatChanged(Boat? boat)
    {
        // While there is no player boat, a null argument would equal m_playerBoat, so null is
        // tested separately.
        if (boat == null || boat != m_playerBoat)
            return;
        boat.SetSkin();
        UpdateWeapon();
    }

    /// <summary>Updates the name, level, slots and weapon of the active ship.</summary>
    private void PrepareShip()
    {
        if (InventoryController.Instance?.GetShip(m_activeShipindex) is not { } ship)
            return;
        // The slots are prepared only for a different ship object, while the text below is set on
        // each call because the level can change on the same ship.
        if (m_slots.Ship != ship)
            m_slots.Prepare(ship, ship.ShipData, null);
        m_shipName.SetTextAndArguments("MT_SHIP_WITH_LEVEL", new LocalizedText(ship.ShipData.Name), ship.Level);
        UpdateWeapon();
        // The skin may have become known only after the ship was shown.
        if (m_playerBoat.IsAlive())
            m_playerBoat.SetSkin();
    }

    /// <summary>Shows the first fitted weapon on the player's ship.</summary>
    private void UpdateWeapon()
    {
        if (!m_playerBoat.IsAlive())
            return;
        // Without a weapon in the inventory's answer, the model's weapon is removed, so the one
        // shown before doesn't linger.
        if (InventoryController.Instance?.GetFirstWeapon(m_activeShipindex) is { } weapon)
            m_playerBoat.ChangeWeapon(weapon.ID);
        else
            m_playerBoat.RemoveWeapon();
    }

    private void GearScoreChanged(int ship, int before, int after, InventoryController.GearScoreChangeReason reason)
    {
        // Changes for other reasons show no popup.
        if (reason == InventoryController.GearScoreChangeReason.Update)
            StartRoutine(ShowGearScore(before, after));
    }

    private static IEnumerator ShowGearScore(int before, int after)
    {
        // Waits one frame, so that a celebration opened in the same frame can be found.
        yield return null;
        foreach (var (name, longest) in s_celebrations)
        {
            // Each limit starts when its dialog's turn comes, and a dialog that isn't open costs
            // no time. If all three were found in turn, the popup would come after about 3.3 + 3.1
            // + 3.1 = 9.5 seconds at the latest.
            var until = GameTime.RealTime + longest;
            while (GameTime.RealTime < until && DialogManager.Instance?.FindDialog(dialog => dialog.Object.Name == name) != null)
                yield return null;
        }
        GearScorePopup.Show(before, after);
    }

    private void CaptainLevelChanged()
    {
        if (Captain.Level >= 2)
            StartRoutine(ShowCrossPromoSoon());
        // Level 5 leads only to the promotion; level 6 also asks for the skin if the inventory
        // lacks it. The request is repeated at later level changes until the item is there.
        if (Captain.Level < SkinTutorialLevel || InventoryController.Instance is not { } inventory || inventory.ContainsItem(TutorialSkin))
            return;
        // Set before the request is sent, because SkinEquipped ignores results while no tutorial
        // is active.
        ShipSkinsUtils.IsSkinTutorialActive = true;
        Log.Info($"Asking for the first skin at captain level {Captain.Level}; tutorial done: {ShipSkinsUtils.IsSkinsTutorialDone}");
        RealtimeConnection.Send<ForceSkinTutorial>(null);
    }

    /// <summary>Ends the tutorial about skins when the player has applied the first one.</summary>
    private static void SkinEquipped(EquipSkinResult msg)
    {
        // Failed attempts, removals and other skins leave the tutorial active.
        if (!ShipSkinsUtils.IsSkinTutorialActive || !msg.is_success || msg.is_remove || msg.skin_id != TutorialSkin)
            return;
        ShipSkinsUtils.IsSkinsTutorialDone = true;
        ShipSkinsUtils.IsSkinTutorialActive = false;
    }

    private static IEnumerator ShowCrossPromoSoon()
    {
        yield return Wait.Seconds(1);
        Ads.Instance?.TryShowCrossPromo();
    }
}
