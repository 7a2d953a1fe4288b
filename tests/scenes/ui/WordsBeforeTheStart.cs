/*
 * Queues several notices with one call and walks through them by tapping, until the callback
 * handed over with them has run once. Play lists the steps, GoOn answers the box on screen, and
 * Close destroys any boxes left over.
 */
using Zorth.Client.Platform;
using Zorth.Engine;
using Zorth.Game;
using Zorth.Practice;

namespace Zorth.Scenes;

/// <summary>What a player reads before anything begins: another game has the captain, or something is wrong with the files.</summary>
public sealed class WordsBeforeTheStart : GameScene
{
    private int m_begun;

    private static AlertBox Alert => Engine.Scenes.FindAll<AlertBox>().Single();

    protected override void Play()
    {
        // OfType drops the load results for which AlertOf gives null.
        string[] alerts = ["RunsAlreadyAlert", .. Enum.GetValues<AccountLoadResult>().Select(Game.Notices.AlertOf).OfType<string>(), "LostSettingsAlert", "FolderRefusesAlert"];
        Then("the first", () => Game.Notices.Show([.. alerts.Select(alert => new Notice(alert, @"C:\Users\Margarete Sonnenschein\AppData\Roaming\gullwake"))], () => m_begun++));
        for (var i = 1; i < alerts.Length; i++)
            Then("then " + alerts[i], GoOn);
        // Showing opened the first alert and each tap in the loop uncovered the next, so this tap
        // answers the final one.
        Then("read the last", GoOn);
        ThenSee("the game begins", () => m_begun == 1);
    }

    /// <summary>Whichever button says so.</summary>
    private static void GoOn()
    {
        var buttons = Alert.Object.Find("Panel/Buttons")!;
        Tap(buttons.Find(buttons.Find("Yes")!.Active ? "Yes" : "Ok")!);
    }

    internal override void Close()
    {
        foreach (var alert in Engine.Scenes.FindAll<AlertBox>())
            alert.Object.Destroy();
        base.Close();
    }
}
