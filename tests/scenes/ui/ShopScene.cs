/*
 * Sets up a harbour with a shop and leaves the steps themselves to the derived class. Play hangs
 * the controllers on one object, fills balances and inventory, loads the world, opens the hub and
 * at last calls Visit, which may therefore rely on Hub, Shop and Inventory. Close destroys what
 * Play made, so it needs a Play that got that far.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Items;
using Zorth.Client.Meta.Crews;
using Zorth.Client.Meta.Shops;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Scenes;

/// <summary>The shop on its quay, for a captain who has been around.</summary>
public abstract class ShopScene : GameScene
{
    private MapWorld? m_world;

    protected InventoryController Inventory { get; private set; } = null!;

    /// <summary>
    /// Counts as ready while there is no world yet; once there is one, its own IsReady decides.
    /// </summary>
    internal override bool IsReady => m_world is not { IsReady: false };

    protected static uint IdOf(string name) => BaseItemRow.GetRow<BaseItemRow>(name)!.ID;

    protected sealed override void Play()
    {
        Connect();
        var instance = SceneObject.Create("Instance");
        Inventory = instance.AddComponent<InventoryController>();
        instance.AddComponent<CrewController>();
        instance.AddComponent<EventController>();
        instance.AddComponent<ShopController>();
        instance.AddComponent<IAPSaleController>();
        instance.AddComponent<OfferController>();
        instance.AddComponent<TreasureDiveController>();
        // Distinct drops enum names that share a value. The 640 of each resource is what derived
        // scenes reckon from, as in 640 - 120 = 520 pearls; the two lines below replace it for
        // sugar and items.
        foreach (var type in Enum.GetValues<ResourceType.Type>().Distinct())
            ZorthResources.Set(type, 640);
        ZorthResources.Set(ResourceType.Type.SC_ITEM, 12870);
        ZorthResources.Set(ResourceType.Type.SC_CREW, 3420);
        (Captain.Level, Captain.XP) = (17, 7820);
        var owned = new Inventory { slots = 60 };
        owned.items.Add(new Item { transient_id = 1, type = IdOf("SHIP_SHOOTER"), context = 0, index = -2 });
        Inventory.Receive(owned);
        var world = Content.Load<SceneObject>("World")!.CopyDetached();
        Engine.Scenes.Add(world);
        m_world = world.Get<MapWorld>();
        Hub = OpenHub();
        Visit();
    }

    internal override void Close()
    {
        Shop.Active = false;
        // Inventory.Object is the "Instance" object, so the controllers added beside it go with
        // it.
        foreach (var made in (SceneObject[])[Hub, m_world!.Object, Inventory.Object])
            made.DestroyNow();
        base.Close();
    }

    protected SceneObject Hub { get; private set; } = null!;

    protected SceneObject Shop => Hub.Find("Views/Shop")!;

    protected abstract void Visit();

    /// <summary>
    /// The step is named after the last part of the path, so "Tabs/List/Paints" gives "tap Paints".
    /// A null root means Hub. The path is looked up when the step runs, so it may name things that
    /// earlier steps bring up.
    /// </summary>
    protected void ThenTapIn(SceneObject? root, string path, float seconds = 0.5f) =>
        Then("tap " + path[(path.LastIndexOf('/') + 1)..], () => Tap((root ?? Hub).Find(path) ?? throw new InvalidOperationException($"There is no {path}")), seconds);
}
