/*
 * Checks the order, visibility and life of stacked dialogs with five samples, A to E, of different
 * priority. Make builds them hidden, and they write what happens to them into m_told, which the
 * steps compare with whole sequences. ThenOrder reads the stack from the bottom to the top. Each
 * step starts from the stack the last one left, so moving or dropping one changes what the later
 * checks expect. Real confirmation dialogs and an alert then join the samples.
 */
using System.Collections;
using Zorth.Client.Platform;
using Zorth.Client.Ui;
using Zorth.Engine;

namespace Zorth.Scenes;

/// <summary>Dialogs above and below each other.</summary>
public sealed class DialogStack : GameScene
{
    /// <summary>
    /// C is the one sample that is given this event, to show that a covered dialog still hears it.
    /// </summary>
    private static readonly ZorthEvent s_news = new();
    /// <summary>
    /// Shared by the samples, Wait and the alert, so it holds their entries in the order they
    /// happened.
    /// </summary>
    private readonly List<string> m_told = [];

    private SampleDialog Make(string name, int priority = 0)
    {
        // Stays inactive until it is shown, so the log, priority and news are in place before the
        // dialog begins.
        var o = new SceneObject(name, true) { Active = false };
        o.AddComponent<SampleDialog>().Told = m_told;
        (o.Require<SampleDialog>().Priority, o.Require<SampleDialog>().News) = (priority, name == "C" ? s_news : null);
        o.SetParent(Dialogs);
        var face = Add("ui/dialog", o);
        face.Rect.Fill();
        var title = Add("ui/title", face);
        title.Require<Label>().Text = $"{name}, priority {priority}";
        // Shifts each dialog right and down by 60, counting itself: as the first child it lies at
        // (-240, 140).
        var at = Dialogs.Children.Count * 60;
        o.Rect.SizeDelta = new(900, 500);
        o.Rect.AnchoredPosition = new(at - 300, 200 - at);
        var close = Add("ui/square", face);
        close.AddComponent<DialogCloseButton>();
        close.Rect.SetInset(RectEdge.Right, 36, 114);
        close.Rect.SetInset(RectEdge.Top, 36, 114);
        return o.Require<SampleDialog>();
    }

    /// <summary>
    /// Leaves one entry before and one after half a second, which shows when a dialog's routine
    /// runs and when it rests.
    /// </summary>
    private IEnumerator Wait()
    {
        m_told.Add("waits");
        yield return Engine.Wait.Seconds(0.5);
        m_told.Add("waited");
    }

    /// <summary>
    /// Looks for the dialog at each index from 0 up and joins the names, so "A C B" means that B is
    /// on top.
    /// </summary>
    private void ThenOrder(string expected) =>
        ThenSee("the stack is " + expected, () =>
            string.Join(' ', Enumerable.Range(0, Manager.DialogsInStack).Select(i => Manager.FindDialog(d => Manager.DialogIndex(d.Object) == i)!.Object.Name)) == expected);

    protected override void Play()
    {
        var (a, b, c, d, e) = (Make("A"), Make("B", 5), Make("C", 3), Make("D"), Make("E", 4));
        Then("show A", a.Show);
        Then("show B above it", b.Show);
        // ShowInTurn sorts by priority: C with 3 goes below B with 5 and above A with 0.
        Then("C comes by itself and is less important", c.ShowInTurn);
        ThenOrder("A C B");
        ThenSee("only B is seen", () => b.Object.Active && !a.Object.Active && !c.Object.Active);
        Then("show B again: nothing happens", b.Show);
        ThenOrder("A C B");
        // Show puts D on top although its priority is 0.
        Then("a press in B is answered by D, which counts least", d.Show);
        // E with 4 doesn't go above D, because it has to stay below B with 5. It lands right under
        // B.
        Then("E comes by itself: it counts more than D, but less than B", e.ShowInTurn);
        ThenOrder("A C E B D");
        Then("B goes from below D, and nothing else", b.Pop);
        ThenOrder("A C E D");
        ThenEscape();
        ThenEscape();
        ThenOrder("A C");
        // E and C begin when they come to the top, not when they join the stack, and have no
        // "pushed" entry. B was popped from below D without stirring anything else.
        ThenSee("C came up, and was not pushed", () => m_told.SequenceEqual(
            ["A begins", "A pushed", "B begins", "B pushed", "D begins", "D pushed", "B popped", "D popped", "E begins", "E popped", "C begins"]));
        // C is on top at first. Its first routine starts there, the second when B already covers
        // it. A is in the stack already, so showing it leaves no entry.
        Then("somebody is covered while something goes on there", () =>
        {
            m_told.Clear();
            c.StartRoutine(Wait());
            a.Show();
            b.Show();
            s_news.Invoke();
            c.StartRoutine(Wait());
        }, 1);
        // A second has passed, yet the half-second wait hasn't ended and the second routine hasn't
        // begun: routines rest while their dialog is covered.
        ThenSee("it heard the news, and waited with the rest", () => m_told.SequenceEqual(["waits", "B begins", "B pushed", "C heard"]));
        ThenEscape();
        Then("some time passes", () => { }, 0.6f);
        // Once C is back, the first routine ends and the second runs from its start; the 0.6
        // seconds leave room for its half second.
        ThenSee("that went on when it came back", () => m_told.SequenceEqual(["waits", "B begins", "B pushed", "C heard", "B popped", "C restored", "waited", "waits", "waited"]));
        Then("a question is asked in a question", () =>
        {
            var first = ConfirmationDialog.Create();
            first.SetTitle("MB_YES");
            first.Show();
            var second = ConfirmationDialog.Create();
            // The first is still in use, so the second must be another object, and without the
            // title just set on the first.
            Assert.NotSame(first, second);
            Assert.NotEqual("MB_YES", second.GetAllInChildren<TextLocalizer>(true)[0].TextID);
            second.Show();
        });
        ThenEscape();
        ThenEscape();
        // Replaces what closing C does, so the callback has to pop C itself before it shows B.
        Then("let C's end take C away and show B", () => c.SetClose(() =>
        {
            c.Pop();
            b.Show();
        }));
        ThenEscape();
        ThenOrder("A B");
        // Here the callback doesn't pop B, yet B is expected to be gone afterwards and C to stand
        // in its place.
        Then("let B's end show C above it", () => b.SetClose(c.Show));
        ThenEscape();
        ThenOrder("A C");
        // The alert isn't part of the stack, so Escape must answer it and leave A and C as they
        // are.
        Then("ask something above them all", () => Content.Load<SceneObject>("CopiedAlert")!.Copy().Require<AlertBox>().ShowAlert(() => m_told.Add("copied")));
        ThenEscape();
        ThenSee("only the question went", () => m_told[^1] == "copied");
        ThenOrder("A C");
        Then("close all", Manager.PopAllDialogs);
        // The copy made for the second question is destroyed, while the first dialog is kept to be
        // used again.
        ThenSee("all went, and the second question was destroyed", () => !Manager.IsShowingDialog() && Dialogs.Find("ConfirmationDialog(Clone)") == null && Dialogs.Find("ConfirmationDialog") != null);
        Then("show one that has nothing to show", () =>
        {
            // Such a dialog must not stay in the stack or become visible.
            a.CloseImmediatelyOnShow = true;
            a.Show();
        });
        ThenSee("it never opened", () => !Manager.IsShowingDialog() && !a.Object.Active);
        Then("ask for one that isn't built", () => Assert.Throws<InvalidOperationException>(() => DialogAssets.Require("NoSuchDialog")));
        Then("the stack works as before", () =>
        {
            // B would otherwise still show C when it closes, and the last check would find a
            // dialog open.
            b.SetClose(null);
            b.Show();
        });
        ThenEscape();
        ThenSee("it went", () => !Manager.IsShowingDialog());
    }
}
