using Zorth.Engine;
using Zorth.UI;

namespace Zorth.Scenes;

/// <summary>Dialogs above and below each other.</summary>
public sealed class DialogStack : GameScene
{
    private readonly List<string> m_told = [];

    private SampleDialog Make(string name, int priority = 0)
    {
        var o = new SceneObject(name, true) { Active = false };
        o.AddComponent<SampleDialog>().Told = m_told;
        o.Require<SampleDialog>().Priority = priority;
        o.SetParent(Dialogs);
        var face = Add("ui/dialog", o);
        face.Rect.Fill();
        var title = Add("ui/title", face);
        title.Require<Label>().Text = $"{name}, priority {priority}";
        var at = Dialogs.Children.Count * 60;
        o.Rect.SizeDelta = new(900, 500);
        o.Rect.AnchoredPosition = new(at - 300, 200 - at);
        var close = Add("ui/square", face);
        close.AddComponent<DialogCloseButton>();
        close.Rect.SetInset(RectEdge.Right, 36, 114);
        close.Rect.SetInset(RectEdge.Top, 36, 114);
        return o.Require<SampleDialog>();
    }

    private void ThenOrder(string expected) =>
        ThenSee("the stack is " + expected, () =>
            string.Join(' ', Enumerable.Range(0, Manager.DialogsInStack).Select(i => Manager.FindDialog(d => Manager.DialogIndex(d.Object) == i)!.Object.Name)) == expected);

    protected override void Play()
    {
        var (a, b, c) = (Make("A"), Make("B", 5), Make("C", 3));
        Then("show A", a.Show);
        Then("show B above it", b.Show);
        Then("show C, which is less important", c.Show);
        ThenOrder("A C B");
        ThenSee("only B is seen", () => b.Object.Active && !a.Object.Active && !c.Object.Active);
        Then("show B again: nothing happens", b.Show);
        ThenOrder("A C B");
        ThenEscape();
        ThenOrder("A C");
        ThenSee("C came back, and was not pushed", () => c.Object.Active && m_told.SequenceEqual(["A pushed", "B pushed", "B popped", "C restored"]));
        Then("take A while it is covered: that is a copy", () => Dialog.GetInstance<SampleDialog>(a.Object).Show());
        ThenOrder("A A(Clone) C");
        Then("let C's end take C away and show B", () => c.SetClose(() =>
        {
            c.Pop();
            b.Show();
        }));
        ThenEscape();
        ThenOrder("A A(Clone) B");
        Then("let B's end show C above it", () => b.SetClose(c.Show));
        ThenEscape();
        ThenOrder("A A(Clone) C");
        Then("ask something above them all", () => Content.Load<SceneObject>("CopiedAlert")!.Copy().Require<Platform.AlertBox>().ShowAlert(() => m_told.Add("copied")));
        ThenEscape();
        ThenSee("only the question went", () => m_told[^1] == "copied");
        ThenOrder("A A(Clone) C");
        Then("close all", Manager.PopAllDialogs);
        ThenSee("all went, and the copy was destroyed", () => !Manager.IsShowingDialog() && Dialogs.Find("A(Clone)") == null && Dialogs.Find("A") != null);
        Then("show one that has nothing to show", () =>
        {
            a.CloseImmediatelyOnShow = true;
            a.Show();
        });
        ThenSee("it never opened", () => !Manager.IsShowingDialog() && !a.Object.Active);
        Then("ask for one that isn't built", () => Assert.Throws<InvalidOperationException>(() => DialogAssets.Require("NoSuchDialog")));
        Then("the stack works as before", () =>
        {
            b.SetClose(null);
            b.Show();
        });
        ThenEscape();
        ThenSee("it went", () => !Manager.IsShowingDialog());
    }
}
