using System.Runtime;
using Zorth.Client.Items;
using Zorth.Client.Meta.Shipyard;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Items;
using Zorth.Rules.Tables;
using Zorth.Scenes;
using Vector2 = System.Numerics.Vector2;

namespace Zorth.Benchmarks;

/// <summary>
/// The shipyard with a full store room: what the longest frame of all that players do there costs the main thread, beside a frame in which nothing happens.
/// Without a window that is our own work: rules, layout, letters and shapes. With one it is all, and on a machine without a card most of it is painting.
/// </summary>
internal static class YardReport
{
    private const uint Things = 300;

    private sealed class FullYard : ShopScene
    {
        protected override void Visit()
        {
            var owned = new Inventory { slots = Things + 20 };
            owned.items.Add(new Item { transient_id = 1, type = IdOf("SHIP_SHOOTER"), context = 0, index = -2 });
            owned.items.Add(new Item { transient_id = 2, type = IdOf("SHIP_SPEEDER"), context = 1, index = -2 });
            for (var ship = 0; ship < 2; ship++)
                owned.items.Add(new Item { transient_id = 3 + (uint)ship, type = IdOf("DECK_GUN_R1_E1"), context = ship, index = 0 });
            var kinds = StaticData.Items.Where(row => row.ItemEvoPath.Count > 0).ToList();
            for (var i = 0u; i < Things; i++)
                owned.items.Add(new Item { transient_id = 10 + i, type = kinds[(int)i % kinds.Count].ID, context = InventoryItemBase.Grid, index = (int)i, xp = i % 9 * 20 });
            Inventory.Receive(owned);
        }

        public static void Grab(SceneObject icon) => Press(icon);

        public static void Pull(SceneObject icon, Vector2 by) => DragBy(icon, by);

        public static void Drop() => Release();

        public static void Touch(SceneObject icon) => Tap(icon);
    }

    public static void Run(bool isDrawn)
    {
        using var loop = isDrawn ? null : new HeadlessLoop(1600, 900);
        using var window = isDrawn ? new GameWindow("Benchmark", (1600, 900)) { FrameLimit = 0 } : null;
        void Step()
        {
            loop?.Step();
            window?.Step(1 / 60f);
        }
        (double All, double Compiling, double Collecting) Longest(Action act, int frames = 20)
        {
            var longest = (0.0, 0.0, 0.0);
            for (var i = 0; i < frames; i++)
            {
                var (start, compiled, collected) = (ThreadClock.Milliseconds, JitInfo.GetCompilationTime(true), GC.GetTotalPauseDuration());
                if (i == 0)
                    act();
                Step();
                var took = (ThreadClock.Milliseconds - start, (JitInfo.GetCompilationTime(true) - compiled).TotalMilliseconds, (GC.GetTotalPauseDuration() - collected).TotalMilliseconds);
                longest = took.CompareTo(longest) > 0 ? took : longest;
            }
            return longest;
        }
        // What the card would hold, the memory holds here: touched for the first time it would cost more than the painting.
        UiAtlas.Texture.Update(UiAtlas.Texture.Read());
        var scene = new FullYard();
        scene.Open();
        void Settle()
        {
            while (!scene.IsReady || Sprite.ArePending)
            {
                Thread.Sleep(5);
                Step();
            }
            for (var i = 0; i < 60; i++)
                Step();
        }
        Settle();
        // In the harbour all this is done before anybody can open a door: its code is compiled, its templates are read, and an own ship lies there.
        Task.WaitAll(Game.Game.CompileAhead());
        Game.Game.ReadAhead();
        ShipFigure.Make(StaticData.Ships.First(), "weapons/Cannon_1").DestroyNow();
        var results = new Dictionary<string, List<(double All, double Compiling, double Collecting)>>();
        void Tell(string what, (double, double, double) milliseconds) => (results.TryGetValue(what, out var list) ? list : results[what] = []).Add(milliseconds);
        Tell("opened for the first time", Longest(() => Doors.Open("shipyard"), 60));
        // Once more with all code compiled: what is left is the making of the slots.
        scene.Close();
        Step();
        Step();
        scene = new FullYard();
        scene.Open();
        Settle();
        Tell("… with its code compiled", Longest(() => Doors.Open("shipyard"), 60));
        for (var round = 0; round < 7; round++)
        {
            Settle();
            var view = Engine.Scenes.FindOne<ShipyardBackButton>()!.Object.Parent!;
            Tell("nothing happens", Longest(() => { }));
            var slots = InventoryArea.Instance!.ItemSlots;
            var icon = slots[3 + round].Item!;
            Tell("a thing is taken up", Longest(() => FullYard.Grab(icon.Object)));
            Tell("… and dragged", Longest(() => FullYard.Pull(icon.Object, new Vector2(-200, 60))));
            Tell("… and dropped", Longest(FullYard.Drop));
            var scroll = InventoryArea.Instance.Object.GetInChildren<ScrollView>()!;
            Tell("a page is scrolled", Longest(() => scroll.Content!.AnchoredPosition += new Vector2(0, scroll.Object.Rect.Rect.Height)));
            scroll.Content!.AnchoredPosition = default;
            Settle();
            Tell(round == 0 ? "a thing's dialog, the first time" : "a thing's dialog", Longest(() => FullYard.Touch(slots[1 + round].Item!.Object)));
            Assert.True(DialogManager.Instance!.TopMostDialog != null, "a dialog opens");
            DialogManager.Instance.CloseCurrent();
            Settle();
            var gun = FittingShip.Instance!.Object.GetInChildren<Slots>()!.ItemSlots[0].Item!;
            FullYard.Grab(gun.Object);
            Step();
            Tell("the ship's gun is dragged", Longest(() => FullYard.Pull(gun.Object, new Vector2(60, 60))));
            FullYard.Pull(gun.Object, Vector2.Zero);
            FullYard.Drop();
            var kinds = Engine.Scenes.FindOne<InventoryArea>()!.Object.Find("Kinds")!.Children;
            Tell("one kind of things is chosen", Longest(() => kinds[1 + round % 5].Require<Toggle>().Click()));
            Tell("… and all again", Longest(() => kinds[0].Require<Toggle>().Click()));
            Tell("another ship", Longest(() => ShipsArea.Instance!.SelectShip(1 - round % 2, false)));
            Tell("left", Longest(() => view.Active = false));
            Settle();
            Tell("opened again", Longest(() => Doors.Open("shipyard")));
        }
        foreach (var (what, all) in results)
        {
            // The quickest round is the one that other programs disturbed least.
            Console.WriteLine($"{what,-34}{all.Min().All,8:0.0} ms, {all.Min().Compiling:0.0} of them compiling, {all.Min().Collecting:0.0} collecting");
        }
        scene.Close();
        GameLoop.Reset();
    }
}
