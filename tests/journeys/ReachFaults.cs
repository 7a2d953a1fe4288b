using System.Numerics;
using Zorth.Client.Meta.Queues;
using Zorth.Client.Social.Chats;
using Zorth.Client.Ui;
using Zorth.Engine;

namespace Zorth.Journeys;

/// <summary>What lies on top and can't be clicked, because something covers it or the screen ends before it; and ships that take clicks through a screen.</summary>
internal static class ReachFaults
{
    private const int Grid = 24;

    public static IEnumerable<string> Find()
    {
        var harbour = Scenes.FindOne<HubViewsController>()!.Object;
        var dialog = DialogManager.Instance?.TopMostDialog?.Object;
        var chat = dialog == null && ChatUI.Instance is { SelectedTab: not null } sheet ? sheet.Object : null;
        var cover = dialog ?? HubView.ActiveView?.Object ?? (MatchMakingView.Instance is { IsOn: true } queue ? queue.Object : null)
            ?? (harbour.Find("Side/Panel")!.Active ? harbour.Find("Side")! : null);
        foreach (var control in (chat ?? cover ?? harbour.Find("Harbour")!).GetAllInChildren<IPointerClick>().OfType<Behaviour>().Where(Works).Where(control => !IsHit(control)))
            yield return $"can't be clicked: {control.Object.Path}, {Pointers.ObjectAt(Pointers.MiddleOf(control.Object))?.Path ?? "nothing"} is there";
        if (cover == null)
            yield break;
        for (var i = 0; i < Grid * Grid; i++)
        {
            var point = new Vector2((i % Grid + 0.5f) * Device.ScreenWidth, (i / Grid + 0.5f) * Device.ScreenHeight) / Grid;
            if (Pointers.ObjectAt(point) is not { } hit || hit.GetInParents<Canvas>() is not { Camera: null })
                yield return $"the harbour takes clicks at {point}";
        }
    }

    /// <summary>Some take clicks for their parts and have no ground of their own.</summary>
    private static bool Works(Behaviour control) => control is Control own ? own.Works : control.IsOn && control.TryGet<Graphic>(out _);

    /// <summary>What a list has moved out of sight can be scrolled back.</summary>
    private static bool IsHit(Behaviour control)
    {
        var at = Pointers.MiddleOf(control.Object);
        for (var hit = Pointers.ObjectAt(at); hit != null; hit = hit.Parent)
        {
            // The thing in a slot lies over the slot's own ground.
            if (hit == control.Object || control is not Control && hit == control.Object.Parent)
                return true;
        }
        // Or it takes none now, as a good that is sold.
        for (var above = control.Object; above != null; above = above.Parent)
        {
            if (above.Get<ControlGroup>() is { TakesPointers: false })
                return true;
        }
        return control.GetInParents<ScrollView>() is { } list && !CanvasCameras.Contains(list.Viewport, at, null);
    }
}
