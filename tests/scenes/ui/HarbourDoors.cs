using Zorth.Data;
using Zorth.Engine;
using Zorth.Meta;
using Zorth.Proto;
using Zorth.Tables;

namespace Zorth.Scenes;

/// <summary>The harbour's screen with its doors, what waits, and the side bar.</summary>
public sealed class HarbourDoors : GameScene
{
    protected override void Play()
    {
        Connect();
        var world = SceneObject.Create("Instance");
        var inventory = world.AddComponent<InventoryController>();
        world.AddComponent<CrewController>();
        world.AddComponent<EventController>();
        foreach (var type in Enum.GetValues<ResourceType.Type>().Distinct())
            ZorthResources.Set(type, 12870);
        (Captain.Level, Captain.XP) = (17, 7820);
        var owned = new Inventory { slots = 60 };
        owned.items.Add(new Item { transient_id = 1, type = BaseItemRow.GetRow<BaseItemRow>("SHIP_SHOOTER")!.ID, context = 0, index = -2 });
        inventory.Receive(owned);
        // It has a canvas of its own, and dialogs of its own in it.
        Dialogs.Parent!.DestroyNow();
        var hub = Content.Load<SceneObject>("Hub")!.CopyDetached();
        Engine.Scenes.Add(hub);
        // These wait for the map.
        hub.Find("Harbour/Ship")!.Active = hub.Find("Harbour/TopBar")!.Active = false;
        Then("the harbour", () => { }, 0.5f);
        Then("more", () => Tap(hub.Find("Harbour/SideButton/Open")!), 0.6f);
        ThenSee("the side bar is open", () => hub.Find("Side/Panel")!.Active);
        Then("beside it", () => Tap(hub.Find("Side/Panel/Close")!), 0.6f);
        ThenSee("it is closed", () => !hub.Find("Side/Panel")!.Active);
        Then("what is locked", () => FeatureLockedDialog.Create().PrepareGuilds().Show(), 0.5f);
    }
}
