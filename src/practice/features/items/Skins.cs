using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>Equips skins on ships, and gives the skin of the tutorial.</summary>
public sealed class Skins : Feature
{
    /// <summary>The power score that marks an equipped skin; all others have 0.</summary>
    public const uint EquippedPowerScore = 1;

    private PlayerInventory Inventory => Get<PlayerInventory>();

    protected internal override void Start()
    {
        On<EquipSkin>(Equip);
        On<ForceSkinTutorial>(_ => GiveTutorialSkin());
    }

    private void Equip(EquipSkin message)
    {
        // The Xp of a skin is its ship's number.
        var skins = Inventory.State.ItemsIn(PlayerInventory.Skins).Where(item => item.Xp == message.ship_id).ToList();
        var isOwned = skins.Find(item => item.Id == message.new_skin_item_id && item.Type == message.skin_id) != null;
        if (isOwned)
        {
            foreach (var other in skins)
                other.PowerScore = other.Id == message.new_skin_item_id && !message.is_remove ? EquippedPowerScore : 0;
        }
        Inventory.SendChanged(skins);
        Send(new EquipSkinResult { ship_id = message.ship_id, skin_id = message.skin_id, is_remove = message.is_remove, is_success = isOwned, new_skin_item_id = message.new_skin_item_id });
    }

    /// <summary>Whether the player's level is high enough for skins.</summary>
    public bool IsUnlocked => StaticData.IsUnlocked(Unlock.Bit.SKINS, (int)CaptainCurve.CaptainLevel(Account.Get<ProfileState>().Xp));

    /// <summary>Gives the player the skin that the tutorial equips, unless they have it or skins aren't unlocked.</summary>
    public void GiveTutorialSkin()
    {
        var skin = BaseItemRow.GetRow<ShipSkinsRow>("SKIN_SHOOTER_S1")!.ID;
        if (IsUnlocked && !Inventory.State.Items.Exists(item => item.Type == skin))
            Inventory.Give(skin);
    }
}
