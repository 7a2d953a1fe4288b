/*
 * Finds elements by path, lifts one in front of the dimming with a light and often an arrow, and
 * shows a hint for dragging an item. Lift creates the parts of a highlight, and Highlight records
 * them in m_currentlyActive or destroys them. The hint is kept apart in m_itemAnimation:
 * LoadIconAnimation creates it, the drag methods hide and show it, and DestroyIconAnimation
 * removes it and hides the drop area.
 */
using System.Numerics;
using Zorth.Client.Items;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Rules.Items;
using Direction = Zorth.Rules.Tables.TutorialRow.ArrowDirection;

namespace Zorth.Client.Meta.Tutorials;

// The part that highlights elements of the screen, and shows how an item is dragged.
public sealed partial class Tutorial
{
    /// <summary>
    /// Root identifies the entry; the other parts are destroyed when the highlight ends. Arrow is
    /// null for the item that ShowFitting lifts.
    /// </summary>
    public sealed record ActiveEntry(SceneObject Root, TutorialCanvasWorkaround Canvas, SceneObject? Arrow, SceneObject Light);

    private const int AboveDimming = 1000;
    private const string Hint = "TutorialItemAnimation";
    private const string InventoryPath = "Views/Shipyard/Inset/Inventory/Items/Viewport/Content";
    private const string DropAreaPath = "Views/Shipyard/Inset/CurrentShip/TutorialShipyardDropArea";

    private readonly List<ActiveEntry> m_currentlyActive = [];
    private SceneObject? m_itemAnimation;

    /// <summary>The elements that are highlighted now, in front of the dimming.</summary>
    internal IReadOnlyList<ActiveEntry> CurrentlyActive => m_currentlyActive;

    private static SceneObject? Find(string path)
    {
        var slash = path.IndexOf('/');
        // "A/B/C" splits into root "A" and rest "B/C"; a path without a slash means the root
        // itself. If no root has the first name, as with "Views/..." when only "Hub" is there, the
        // whole path is searched below "Hub". If a root has it but lacks the rest, "Hub" is not
        // tried.
        var (first, rest) = slash < 0 ? (path, "") : (path[..slash], path[(slash + 1)..]);
        return Scenes.Roots.FirstOrDefault(root => root.Name == first) is { } top
            ? rest.Length == 0 ? top : top.Find(rest)
            : Scenes.Roots.FirstOrDefault(root => root.Name == "Hub")?.Find(path);
    }

    /// <summary>Finds an element of the screen by its path, which starts at the top of the scene or at the harbour's screen.</summary>
    public static SceneObject? FindTransform(string path)
    {
        var found = Find(path);
        if (found == null)
            Log.Error("Failed to find: " + path);
        return found;
    }

    public void CreateArrowAndHighlight(SceneObject? element, Direction direction)
    {
        if (element == null)
        {
            Log.Error("Failed to create tutorial arrow, parent transform is null");
            return;
        }
        var entry = m_currentlyActive.Find(active => active.Root == element);
        // An element that already has its arrow only gets it turned, so repeated calls don't pile
        // up arrows and lights.
        if (entry?.Arrow is { } known)
        {
            SetArrowDirection(known, direction);
        }
        else
        {
            var arrow = m_controller.ArrowTemplate.Copy(element, m_controller.ArrowTemplate.Name);
            SetArrowDirection(arrow, direction);
            arrow.Active = true;
            entry = Lift(element, arrow);
        }
        Highlight(entry!, true);
    }

    /// <summary>Brings an element in front of the dimming.</summary>
    private ActiveEntry Lift(SceneObject element, SceneObject? arrow)
    {
        var canvas = element.GetOrAdd<TutorialCanvasWorkaround>();
        canvas.SortOrder = AboveDimming;
        var light = m_controller.LightTemplate.Copy(element);
        light.MoveFirst();
        light.Active = true;
        return new ActiveEntry(element, canvas, arrow, light);
    }

    /// <summary>
    /// Puts the arrow at the middle of the given side, 20 units inward: Right anchors at (1, 0.5),
    /// moves by -20 in x and turns by 180 degrees. Any direction other than the three named ones
    /// means the bottom.
    /// </summary>
    public static void SetArrowDirection(SceneObject arrow, Direction direction)
    {
        var (anchor, offset, turn) = direction switch
        {
            Direction.Left => (new Vector2(0, 0.5f), new Vector2(20, 0), 0f),
            Direction.Right => (new Vector2(1, 0.5f), new Vector2(-20, 0), 180),
            Direction.Top => (new Vector2(0.5f, 1), new Vector2(0, -20), -90),
            _ => (new Vector2(0.5f, 0), new Vector2(0, 20), 90),
        };
        var rect = arrow.Rect;
        rect.AnchorMin = rect.AnchorMax = anchor;
        rect.AnchoredPosition = offset;
        rect.LocalAngles = new Vector3(0, 0, turn);
    }

    /// <summary>Highlights an element and ends all other highlights, or ends this one.</summary>
    public void Highlight(ActiveEntry entry, bool on)
    {
        if (!on)
        {
            // The arrow and the light are copied into the element and can have vanished with it,
            // so each part is checked before it is destroyed.
            if (entry.Arrow.IsAlive())
                entry.Arrow!.Destroy();
            if (entry.Light.IsAlive())
                entry.Light.Destroy();
            if (entry.Canvas.IsAlive())
                entry.Canvas.Destroy();
            m_currentlyActive.RemoveAll(active => active.Root == entry.Root);
            return;
        }
        // Runs backwards because the nested call removes entries from this list; going forwards
        // would skip the one after each removal.
        for (var i = m_currentlyActive.Count - 1; i >= 0; i--)
        {
            if (m_currentlyActive[i].Root != entry.Root)
                Highlight(m_currentlyActive[i], false);
        }
        // If something is left, it is the entry of this same element, which must not be listed
        // twice.
        if (m_currentlyActive.Count == 0)
            m_currentlyActive.Add(entry);
    }

    /// <summary>Shows how the first item in the inventory is dragged to the ship.</summary>
    public void LoadFittingAnimation() => CallWhenReady(() => FirstInInventory != null, ShowFitting);

    private static ItemIcon? FirstInInventory => Find(InventoryPath)?.GetInChildren<ItemIcon>();

    private void ShowFitting()
    {
        if (FirstInInventory is not { } icon)
            return;
        icon.OpenInfoFromClick(ItemInfoDialog.Mode.View);
        Highlight(Lift(icon.Object, null), true);
        LoadIconAnimation(icon);
        // This must follow LoadIconAnimation, which first ends an earlier hint and thereby can
        // hide the drop area.
        FindTransform(DropAreaPath)?.Active = true;
    }

    public void LoadIconAnimation(ItemIcon icon)
    {
        DestroyIconAnimation();
        // The copy is a child of the icon and has the name Hint, by which the drag methods find
        // it.
        m_itemAnimation = m_controller.IconAnimationTemplate.Copy(icon.Object, Hint);
        m_itemAnimation.GetInChildren<ItemIcon>(true)?.Prepare(icon);
        m_itemAnimation.Rect.AnchoredPosition = Vector2.Zero;
        m_itemAnimation.Active = true;
    }

    public void DestroyIconAnimation()
    {
        if (m_itemAnimation == null)
            return;
        // The hint can be gone together with its icon. The field and the drop area still have to
        // be reset then.
        if (m_itemAnimation.IsAlive())
        {
            // From now on the item's dialog has all its buttons again.
            m_itemAnimation.Parent?.Get<ItemIcon>()?.OpenInfoFromClick(ItemInfoDialog.Mode.Sell);
            m_itemAnimation.Destroy();
        }
        m_itemAnimation = null;
        FindTransform(DropAreaPath)?.Active = false;
    }

    public void OnDragBegin(Draggable icon)
    {
        icon.Object.Find(Hint)?.Active = false;
        // The icon being dragged can carry a hint of its own, so both are searched.
        icon.DraggingIcon()?.Find(Hint)?.Active = false;
    }

    /// <summary>Shows the hint again if the item is still in the inventory. If it was fitted, the hint ends.</summary>
    public void OnDragEnd(Draggable icon)
    {
        if (icon.Get<ItemIcon>() is not { Item: { } item })
            return;
        // Grid means that the item is still in the inventory. For a fitted item, the hint ends
        // only if this icon carries it, so fitting another item leaves the hint in place.
        if (item.Context == InventoryItemBase.Grid)
            icon.Object.Find(Hint)?.Active = true;
        else if (icon.Object.Find(Hint) != null)
            DestroyIconAnimation();
    }
}
