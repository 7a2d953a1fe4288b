/*
 * Drives a dialog's Animator through its "show" flag and checks that the opacity of its
 * ControlGroup ends at 1 when shown and at 0 when hidden.
 */
using Zorth.Engine;

namespace Zorth.Scenes;

/// <summary>How dialogs come and go.</summary>
public sealed class Animations : TestScene
{
    protected override void Show()
    {
        var dialog = Content.Load<SceneObject>("ui/dialog")!.CopyDetached("Dialog");
        var animator = dialog.AddComponent<Animator>(a => a.Machine = Content.Load<AnimationMachine>("dialog"));
        dialog.SetParent(Canvas);
        Add("ui/spinner", dialog);
        Then("show it", () => animator.SetBool("show", true), 0.06f);
        // Does nothing itself: it gives the animation time before the opacity is checked.
        Then("half way", () => { }, 0.3f);
        Then("it is there", () => Assert.Equal(1, dialog.Require<ControlGroup>().Opacity));
        Then("hide it", () => animator.SetBool("show", false));
        Then("it is gone", () => Assert.Equal(0, dialog.Require<ControlGroup>().Opacity));
    }
}
