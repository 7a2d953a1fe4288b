/*
 * Queues short notices and checks that they come one at a time and wait for whatever has the
 * player's attention. Raise makes a notice, remembers it in m_made and enqueues it, and the checks
 * read its animator's state by the order in which it was made. Flags on the current account and an
 * open dialog hold notices back in turn. The last steps show a reminder and a maintenance notice,
 * which don't go through Raise.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Meta.Reminders;
using Zorth.Client.Startup;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Scenes;

/// <summary>Short notices, one after the other.</summary>
public sealed class Notices : GameScene
{
    /// <summary>
    /// Notices that are gone stay in the list, so the numbers used below keep their meaning:
    /// m_made[3] is "Fourth" to the end.
    /// </summary>
    private readonly List<SceneObject> m_made = [];

    /// <summary>
    /// The text is set before the notice is enqueued, as it may be shown from then on.
    /// </summary>
    private void Raise(string text)
    {
        var notice = Add("notice");
        notice.Find("Text")!.Require<Label>().Text = text;
        m_made.Add(notice);
        notice.Require<SampleNotice>().Enqueue();
    }

    /// <summary>
    /// Asks whether a notice is alive before touching it, since destroyed ones are still listed.
    /// Two on show at once would read "First Second" and fail the checks, which makes this a test
    /// for one at a time as well.
    /// </summary>
    private string Shown => string.Join(' ', m_made.Where(o => o.IsAlive() && o.ActiveInScene).Select(o => o.Find("Text")!.Require<Label>().Text));

    protected override void Play()
    {
        Then("raise three at once, while the map loads", () =>
        {
            Account.Current.IsMapShown = false;
            Raise("First");
            Raise("Second");
            Raise("Third");
        }, 1);
        ThenSee("the first waits", () => m_made[0].Require<Animator>().State == "Waiting");
        Then("there it is", () => Account.Current.IsMapShown = true, 0.5f);
        ThenSee("the first is shown", () => Shown == "First" && m_made[0].Require<Animator>().State == "Shown");
        // Only lets time pass, so that the first notice leaves by itself.
        Then("wait for it to go", () => { }, 3);
        ThenSee("the second is shown", () => Shown == "Second");
        // Destroyed and not closed, so the queue gets no word of its end and must still move on to
        // the third.
        Then("it ends without a word, as in a change of scenes", () => m_made[1].Destroy(), 0.5f);
        ThenSee("the third is shown all the same", () => Shown == "Third");
        Then("close it", () => m_made[2].Require<SampleNotice>().Close(), 0.5f);
        ThenSee("none is left", () => Shown == "");
        Then("hold notices back", () =>
        {
            Account.Current.BlockNotifications = true;
            Raise("Fourth");
        }, 1);
        ThenSee("it waits", () => m_made[3].Require<Animator>().State == "Waiting");
        Then("let them come", () => Account.Current.BlockNotifications = false);
        ThenSee("it comes", () => m_made[3].Require<Animator>().State == "Shown");
        Then("a question, while another is under way", () =>
        {
            // The fourth is still on show when it is destroyed, so the fifth has only the question
            // to wait for.
            m_made[3].Destroy();
            ConfirmationDialog.Create().Show();
            Raise("Fifth");
        }, 1);
        ThenSee("it doesn't cover the question", () => m_made[4].Require<Animator>().State == "Waiting");
        Then("answered", Manager.PopAllDialogs);
        ThenSee("now it comes", () => m_made[4].Require<Animator>().State == "Shown");
        Then("a battle's results open under it", () => Account.Current.IsReadingResults = true, 0.5f);
        // It stays shown but is now anchored to the bottom edge, and a position of 0 or more keeps
        // it from lying below that edge.
        ThenSee("it gives way to their headline", () => m_made[4].Require<Animator>().State == "Shown" && m_made[4].Rect is { AnchorMin.Y: 0, AnchoredPosition.Y: >= 0 });
        Then("the results are read", () => Account.Current.IsReadingResults = false);
        Then("the harbour reminds", () =>
        {
            m_made[4].Destroy();
            // Not made by Raise, so it isn't in m_made and has to be looked for in the scene.
            ReminderPopup.Show(new NotificationCentre.Notice(1, "Gullwake", "Nell has reached level 4.", default, ""));
        }, 1);
        ThenSee("it is read", () => Engine.Scenes.FindOne<ReminderPopup>()?.GetInChildren<Animator>()!.State == "Shown");
        Connect();
        Then("the server will close", () =>
        {
            PlayedMap.MapData = StaticData.Maps.First(row => row.Type == Data.MapType.Type.HUB);
            ServerMaintenance.Show(new Proto.ServerMaintenance { message_id = "MI_MAINTENANCE", estimated_downtime = 5400 });
        });
        // More than two labels are asked for because All is true of an empty list. A bracket is
        // only allowed where the label reads markup.
        ThenSee("its times are text and no markup", () => Engine.Scenes.FindOne<ServerMaintenance>()!.GetAllInChildren<Label>() is { Count: > 2 } labels
            && labels.All(label => label.Rich || !label.Text.Contains('<')));
        // The map is static and would otherwise still be set after this scene.
        Then("back to no map", () => PlayedMap.MapData = null);
    }
}
