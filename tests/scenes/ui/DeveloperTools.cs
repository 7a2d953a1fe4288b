/*
 * Opens the developer tools one after another: the console and its commands, maps, items, ships,
 * music, and dialogs for battles, replays and player data. Commands are run by filtering the
 * console with a text and then running the same text. Many steps close what the one before left
 * open. The last one pops the dialogs, destroys the tools and turns developer mode off, which
 * would otherwise stay on after the scene.
 */
using Zorth.Client.Audio;
using Zorth.Client.DevTools;
using Zorth.Client.Items;
using Zorth.Client.Meta.Shipyard;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Scenes;

/// <summary>What a game that was started with --developer has more.</summary>
public sealed class DeveloperTools : GameScene
{
    // English is spoken among developers, and names may be long.
    internal override string[] MeantSo => ["/DebugFeatures/", "Dialogs/"];

    /// <summary>
    /// Made in one step and destroyed in a later one, so it is kept here.
    /// </summary>
    private SceneObject m_audio = null!;

    /// <summary>
    /// Looked up anew on each use; it works from DebugFeatures.Open until the last step destroys
    /// the object.
    /// </summary>
    private static SceneObject Tools => DebugFeatures.Instance!.Object;

    protected override void Play()
    {
        DeveloperMode.IsOn = true;
        // The controller has to listen before the inventory is told, or the 60 slots would pass it
        // by.
        Listen<InventoryController>();
        Tell(new Inventory { slots = 60 });
        DebugFeatures.Open();
        Then("the console", () => DebugFeatures.ShowDebugConsole(true), 0.5f);
        Then("found by a word", () => DebugFeatures.Instance!.Filter("map"), 0.3f);
        Then("maps", () => DebugFeatures.Instance!.RunCommand("map"), 0.5f);
        // A command that opens a tool puts it in the console's place.
        ThenSee("one click away", () => Tools.Find("Maps")!.Active && !Tools.Find("Console")!.Active);
        Then("things", () =>
        {
            DebugFeatures.Instance!.CloseMaps();
            Tools.Find("Items")!.Active = true;
        }, 0.5f);
        Then("choose one", () => Tap(Tools.Find("Items/Thing")!), 0.5f);
        Then("or none", () => Tap(Tools.Find("Items/Thing")!), 0.3f);
        Then("not by name", () => Tap(Tools.Find("Items/Kinds/Group/Box")!), 0.3f);
        Then("each box has its number", () => Tap(Tools.Find("Items/Thing")!), 0.5f);
        Then("experience", () =>
        {
            Tools.Find("Items")!.Active = false;
            CheatPlayerBaseXPDialog.Create().Show();
        }, 0.5f);
        Then("every ship", () =>
        {
            // The experience dialog is still open from the step before.
            Manager.PopAllDialogs();
            DebugFeatures.ShowDebugConsole(true);
            DebugFeatures.Instance!.Filter("ship tree");
            DebugFeatures.Instance.RunCommand("ship tree");
        }, 0.5f);
        // The expected number comes from the table, so new ships don't break the check, and ships
        // kept out of the shipyard aren't counted.
        ThenSee("each has a button", () => Tools.Find("Ships")!.GetAllInChildren<ShipButton>().Count == StaticData.Ships.Count(row => row.InShipyard));
        Then("any music", () =>
        {
            Tools.Find("Ships")!.Active = false;
            DebugFeatures.ShowDebugConsole(true);
            DebugFeatures.Instance!.Filter("music");
            // The music command needs a player to play on, so the audio is loaded a step ahead.
            m_audio = Content.Load<SceneObject>("Audio")!.Copy(name: "Audio");
        }, 0.5f);
        Then("a set by its name", () =>
        {
            DebugFeatures.Instance!.Filter("music: city");
            DebugFeatures.Instance.RunCommand("music: city");
        });
        // Choosing a set by its name has to start its battle_idle piece.
        Then("begins at once", () => Assert.Equal("city/battle_idle", BeatPlayer.CurrentMusic), 0);
        Then("a running battle", () =>
        {
            // The music is stopped while its player still exists.
            m_audio.Require<BeatPlayer>().StopMusic();
            m_audio.DestroyNow();
            DebugFeatures.ShowDebugConsole(false);
            DebugBattleTVDialog.Create().ShowAlone();
        }, 0.5f);
        Then("a replay", () => WatchReplayDialog.Create().ShowAlone(), 0.5f);
        Then("all as a text", () => CheatPlayerDataDialog.Create().ShowAlone(), 0.5f);
        // The text is read back both ways: with true it carries the inventory itself, whose size
        // is the 60 told at the start; with false it just says that everything is owned.
        ThenSee("which can be read again", () => CheatPlayerDataDialog.Read(CheatPlayerDataDialog.GetCurrentData(true)).inventory is { inventory_size: 60 }
            && CheatPlayerDataDialog.Read(CheatPlayerDataDialog.GetCurrentData(false)).inventory is { everything: true });
        Then("away", () =>
        {
            Manager.PopAllDialogs();
            Tools.DestroyNow();
            DeveloperMode.IsOn = false;
        }, 0);
    }
}
