using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>Paints ships, and gives each captain who is old enough the first pot.</summary>
public sealed class Skins : Feature
{
    /// <summary>The power score of a pot whose paint is on the ship.</summary>
    public const uint EquippedPowerScore = 1;

    private PlayerInventory Inventory => Get<PlayerInventory>();

    protected internal override void Start()
    {
        On<EquipSkin>(Equip);
        On<ForceSkinTutorial>(_ => GiveTutorialSkin());
    }

    private void Equip(EquipSkin message)
    {
        var pots = Inventory.State.ItemsIn(PlayerInventory.Skins).Where(thing => thing.Xp == message.ship_id).ToList();
        var isThere = pots.Find(thing => thing.Id == message.new_skin_item_id && thing.Type == message.skin_id) != null;
        if (isThere)
        {
            foreach (var other in pots)
                other.PowerScore = other.Id == message.new_skin_item_id && !message.is_remove ? EquippedPowerScore : 0;
        }
        Inventory.SendChanged(pots);
        Send(new EquipSkinResult { ship_id = message.ship_id, skin_id = message.skin_id, is_remove = message.is_remove, is_success = isThere, new_skin_item_id = message.new_skin_item_id });
    }

    public bool IsUnlocked => StaticData.IsUnlocked(Unlock.Bit.SKINS, (int)CaptainCurve.CaptainLevel(Account.Get<ProfileState>().Xp));

    public void GiveTutorialSkin()
    {
        var pot = BaseItemRow.GetRow<ShipSkinsRow>("SKIN_SHOOTER_S1")!.ID;
        if (IsUnlocked && !Inventory.State.Items.Exists(thing => thing.Type == pot))
            Inventory.Give(pot);
    }
}
