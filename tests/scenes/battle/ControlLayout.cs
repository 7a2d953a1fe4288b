/*
 * Works the editor of the battle's controls as a player would: drags the stick, changes the
 * trigger's size, hides the co-pilot, then closes and reopens the editor to see that all of it was
 * stored. After a reset it drags the sight over the Done button and clicks there. The steps share
 * the place noted before the first drag, and each needs the state that the one before it left.
 */
using System.Numerics;
using Zorth.Engine;

namespace Zorth.Scenes;

/// <summary>The editor of the battle's controls: what is moved, resized and switched off there is found again.</summary>
public sealed class ControlLayout : GameScene
{
    /// <summary>A control is dropped on it.</summary>
    internal override string[] MeantSo => ["/Panel/Done/"];

    /// <summary>
    /// Looked up anew at each use, because the editor is closed and opened again on the way and an
    /// object kept from before would be the old copy.
    /// </summary>
    private SceneObject Editor => Dialogs.Find("CustomizeControls")!;

    /// <summary>With the mouse, which presses whatever lies on top.</summary>
    private static void Click(SceneObject o)
    {
        Input.TellMouse(Pointers.MiddleOf(o));
        Input.TellButton(MouseButton.Left, true);
        Input.TellButton(MouseButton.Left, false);
    }

    /// <summary>
    /// The copy gets the very name by which Editor and the last check look for it.
    /// </summary>
    private void OpenEditor() => Content.Load<SceneObject>("CustomizeControls")!.Copy(Dialogs, "CustomizeControls");

    protected override void Play()
    {
        Preferences.Open(null);
        Vector2 before = default;
        Then("open", OpenEditor, 0.5f);
        Then("take the stick", () =>
        {
            // Noted before the press, as the measure for the drag, the reopening and the reset.
            before = Editor.Find("Stick/Copy")!.Rect.AnchoredPosition;
            Press(Editor.Find("Stick/Copy")!);
        }, 0.1f);
        Then("drag it", () => DragBy(Editor.Find("Stick/Copy")!, new Vector2(150, 60)), 0.2f);
        Then("let go", Release, 0.1f);
        // What is stored is the anchored position itself, not the distance moved: a stick that
        // began at x = 40 must show 190 and have 190 stored, give or take 1.
        ThenSee("it moved, and that is stored", () => Vector2.Distance(before + new Vector2(150, 60), Editor.Find("Stick/Copy")!.Rect.AnchoredPosition) < 1
            && MathF.Abs(ZorthPrefs.GetFloat(Client.Battle.Combat.ControlLayout.Stick + ".position.x") - before.X - 150) < 1);
        Then("the trigger's size", () => Tap(Editor.Find("Panel/Rows/Fire/Size")!));
        ThenSee("it grew", () => Editor.Find("Fire/Copy")!.Transform.LocalScale.X == ZorthPrefs.GetFloat(Client.Battle.Combat.ControlLayout.Fire + ".scale")
            && Editor.Find("Fire/Copy")!.Transform.LocalScale.X > 1.1f);
        Then("no co-pilot", () => Tap(Editor.Find("Panel/Rows/CoPilot/Shown")!));
        ThenSee("it is gone", () => !Editor.Find("CoPilot/Copy")!.Active && Client.Battle.Combat.ControlLayout.IsOff(Client.Battle.Combat.ControlLayout.CoPilot));
        ThenEscape();
        Then("open again", OpenEditor, 0.5f);
        ThenSee("all as it was left", () => !Editor.Find("CoPilot/Copy")!.Active && Editor.Find("Stick/Copy")!.Rect.AnchoredPosition.X > before.X + 140);
        Then("reset", () => Tap(Editor.Find("Panel/Reset")!));
        ThenSee("all as at first", () => Editor.Find("CoPilot/Copy")!.Active && Editor.Find("Stick/Copy")!.Rect.AnchoredPosition == before);
        Then("take the sight", () => Press(Editor.Find("Target/Copy")!), 0.1f);
        Then("drag it over the button", () =>
        {
            var (sight, done) = (Editor.Find("Target/Copy")!, Editor.Find("Panel/Done")!);
            // Middles are in pixels but DragBy takes canvas units, hence the division: 300 pixels
            // at 2 pixels per unit make a drag of 150.
            DragBy(sight, (Pointers.MiddleOf(done) - Pointers.MiddleOf(sight)) / Canvas.Require<Canvas>().PixelsPerUnit);
        }, 0.2f);
        Then("drop it", Release, 0.5f);
        // The sight must be the topmost thing over Done, and the editor still open, so letting go
        // there did not press the button.
        ThenSee("it lies there", () => Pointers.ObjectAt(Pointers.MiddleOf(Editor.Find("Panel/Done")!))!.IsWithin(Editor.Find("Target")!) && Editor.ActiveInScene);
        Then("done, all the same", () => Click(Editor.Find("Panel/Done")!));
        ThenSee("closed", () => Dialogs.Find("CustomizeControls") == null);
    }
}
