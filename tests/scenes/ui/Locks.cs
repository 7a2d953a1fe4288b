/*
 * Checks that a locked feature's button explains itself when tapped, and that it changes its
 * picture, lock and model once the captain reaches the level the tables ask for. Play starts at
 * level 1 and uses Rise to get there.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Scenes;

/// <summary>A button whose picture changes when its feature opens.</summary>
public sealed class Locks : GameScene
{
    private string Picture => Find<Image>("Locks/Guilds/Ground").Sprite!.Name;

    /// <summary>
    /// The level is set before the event is raised, so that listeners who read it find the new one.
    /// </summary>
    private static void Rise(int level)
    {
        Captain.Level = (uint)level;
        Captain.OnCaptainLevelChanged.Invoke();
    }

    protected override void Play()
    {
        (Captain.Level, Account.Current.IsMapShown) = (1, true);
        Add("locks");
        // Picture, lock and model are checked together, since each could lag behind the others.
        ThenSee("it is locked", () => Picture == "progress/doorLocked" && Find("Locks/Guilds/Lock").Active && !Find("Locks/Guilds/Model").Active);
        Then("what is behind it?", () => Tap("Locks/Guilds/Ground"), 0.5f);
        ThenSee("that is told", () => Manager.TopMostDialog is FeatureLockedDialog);
        ThenEscape();
        Then("rise to its level", () => Rise(StaticData.GetUnlockLevel(Unlock.Bit.GUILDS)!.Value), 2);
        ThenSee("it is open", () => Picture == "shop/offerGreen" && !Find("Locks/Guilds/Lock").Active && Find("Locks/Guilds/Model").Active);
    }
}
