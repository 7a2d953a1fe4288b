/*
 * Drives one pointer through dragging an icon out of a scrolling list: dropped on a slot, pulled
 * down so that the list scrolls, cut short by its window closing, and held back by the drag
 * distance of a dense screen. Play tells the steps in order, and they build on each other: a press
 * needs the release before it. Close puts back the static screen settings that the last part
 * changes.
 */
using System.Numerics;
using Zorth.Client.Ui;
using Zorth.Engine;

namespace Zorth.Scenes;

/// <summary>Icons in a list that are dragged to a slot.</summary>
public sealed class Dragging : GameScene
{
    protected override void Play()
    {
        Add("dragging");
        var gun = Find("Dragging/Icons/List/Viewport/Content/Gun");
        var slot = Find("Dragging/Slot");
        var (began, ended) = (0, 0);
        // Both events are static, so the counts run on over the scene: 1 and 1 after the drop, 2
        // ended after the window closes.
        Draggable.OnDragBegin += _ => began++;
        Draggable.OnDragEnd += _ => ended++;

        Then("press an icon", () => Press(gun));
        Then("pull it out of the list", () => DragBy(gun, new Vector2(200, 0)));
        Then("drag it over the slot", () => Pointers.Move(900, new Vector2(slot.Transform.Position.X, slot.Transform.Position.Y)));
        ThenSee("a copy follows, the icon is pale", () => gun.Require<Draggable>().IsDragging() && gun.Get<ControlGroup>()?.Opacity == 0.5f && Draggable.CurrentlyDragging == 1);
        Then("drop it", Release);
        ThenSee("the slot has it", () => slot.Require<SampleSlot>().Dropped == "Gun");
        // The group that paled the icon exists only during the drag, hence null and not an opacity
        // of 1.
        ThenSee("the copy is gone, the icon as before", () => (began, ended, Draggable.CurrentlyDragging) == (1, 1, 0) && gun.Get<ControlGroup>() == null);
        ThenSee("that was no click", () => !gun.Require<Toggle>().Value);

        Then("press it again", () => Press(gun));
        Then("pull it down", () => DragBy(gun, new Vector2(10, 300)), 0.1f);
        ThenSee("the list scrolls instead", () => !gun.Require<Draggable>().IsDragging() && Find<ScrollView>("Dragging/Icons/List").IsDragging);
        Then("let go", Release, 1);

        Then("press it once more", () => Press(gun));
        Then("drag it off", () => DragBy(gun, new Vector2(400, 0)));
        // The pointer is still down here, so the drag has to end without a release.
        Then("its window closes", () => Find("Dragging/Icons").Active = false);
        ThenSee("the drag is over", () => Draggable.CurrentlyDragging == 0 && ended == 2);
        Then("let go of nothing", Release);

        Then("a screen as fine as a phone's", () =>
        {
            Find("Dragging/Icons").Active = true;
            (Device.Density, Pointers.DragDistance) = (480, 10);
            Canvas.AddComponent<DragThresholdManager>();
        });
        // 480 is five times the usual 96, so the distance of 10 becomes 50. The moves below stay
        // under it with 40 and pass it with 60.
        ThenSee("a finger moves five times as many pixels", () => (DragThresholdManager.Multiplier, Pointers.DragDistance) == (5, 50));
        Then("press an icon there", () => Press(gun));
        Then("with a finger that trembles", () => Pointers.Move(900, Pointers.MiddleOf(gun) + new Vector2(40, 0)));
        ThenSee("that is no drag", () => !gun.Require<Draggable>().IsDragging());
        Then("pull it off", () => Pointers.Move(900, Pointers.MiddleOf(gun) + new Vector2(60, 0)));
        ThenSee("that is one", () => gun.Require<Draggable>().IsDragging());
        Then("let it go", Release);
    }

    internal override void Close()
    {
        // A distance of 0 is the usual one, which depends on the screen.
        (Device.Density, Pointers.DragDistance, DragThresholdManager.Multiplier) = (96, 0, 0);
        base.Close();
    }
}
