using System.Numerics;
using Zorth.Client.Items;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Rules.Items;
using Direction = Zorth.Rules.Tables.TutorialRow.ArrowDirection;

namespace Zorth.Client.Meta.Tutorials;

// What a tutorial points at, and the hint that shows how a thing is dragged.
public sealed partial class Tutorial
{
    public sealed record ActiveEntry(SceneObject Root, TutorialCanvasWorkaround Canvas, SceneObject? Arrow, SceneObject Light);

    private const int AboveDimming = 1000;
    private const string Hint = "TutorialItemAnimation";
    private const string StoreRoom = "Views/Shipyard/Inset/Inventory/Items/Viewport/Content";
    private const string DropArea = "Views/Shipyard/Inset/CurrentShip/TutorialShipyardDropArea";

    private readonly List<ActiveEntry> m_currentlyActive = [];
    private SceneObject? m_itemAnimation;

    /// <summary>What is lifted above the dimming at the moment.</summary>
    internal IReadOnlyList<ActiveEntry> CurrentlyActive => m_currentlyActive;

    private static SceneObject? Find(string path)
    {
        var slash = path.IndexOf('/');
        var (first, rest) = slash < 0 ? (path, "") : (path[..slash], path[(slash + 1)..]);
        return Scenes.Roots.FirstOrDefault(root => root.Name == first) is { } top
            ? rest.Length == 0 ? top : top.Find(rest)
            : Scenes.Roots.FirstOrDefault(root => root.Name == "Hub")?.Find(path);
    }

    /// <summary>Finds a part of the screen by its path, from the top of the scene or from the harbour's screen on.</summary>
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

    private ActiveEntry Lift(SceneObject element, SceneObject? arrow)
    {
        var canvas = element.GetOrAdd<TutorialCanvasWorkaround>();
        canvas.SortOrder = AboveDimming;
        var light = m_controller.LightTemplate.Copy(element);
        light.MoveFirst();
        light.Active = true;
        return new ActiveEntry(element, canvas, arrow, light);
    }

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

    /// <summary>One thing at a time stands out.</summary>
    public void Highlight(ActiveEntry entry, bool on)
    {
        if (!on)
        {
            if (entry.Arrow.IsAlive())
                entry.Arrow!.Destroy();
            if (entry.Light.IsAlive())
                entry.Light.Destroy();
            if (entry.Canvas.IsAlive())
                entry.Canvas.Destroy();
            m_currentlyActive.RemoveAll(active => active.Root == entry.Root);
            return;
        }
        for (var i = m_currentlyActive.Count - 1; i >= 0; i--)
        {
            if (m_currentlyActive[i].Root != entry.Root)
                Highlight(m_currentlyActive[i], false);
        }
        if (m_currentlyActive.Count == 0)
            m_currentlyActive.Add(entry);
    }

    /// <summary>Shows how the first thing in the store room is dragged aboard.</summary>
    public void LoadFittingAnimation() => WhenThere(() => FirstInStore != null, ShowFitting);

    private static ItemIcon? FirstInStore => Find(StoreRoom)?.GetInChildren<ItemIcon>();

    private void ShowFitting()
    {
        if (FirstInStore is not { } icon)
            return;
        icon.OpenInfoFromClick(ItemInfoDialog.Mode.View);
        Highlight(Lift(icon.Object, null), true);
        LoadIconAnimation(icon);
        FindTransform(DropArea)?.Active = true;
    }

    public void LoadIconAnimation(ItemIcon icon)
    {
        DestroyIconAnimation();
        m_itemAnimation = m_controller.IconAnimationTemplate.Copy(icon.Object, Hint);
        m_itemAnimation.GetInChildren<ItemIcon>(true)?.Prepare(icon);
        m_itemAnimation.Rect.AnchoredPosition = Vector2.Zero;
        m_itemAnimation.Active = true;
    }

    public void DestroyIconAnimation()
    {
        if (m_itemAnimation == null)
            return;
        if (m_itemAnimation.IsAlive())
        {
            // Whoever has other plans with it may do everything again.
            m_itemAnimation.Parent?.Get<ItemIcon>()?.OpenInfoFromClick(ItemInfoDialog.Mode.Sell);
            m_itemAnimation.Destroy();
        }
        m_itemAnimation = null;
        FindTransform(DropArea)?.Active = false;
    }

    public void OnDragBegin(Draggable icon)
    {
        icon.Object.Find(Hint)?.Active = false;
        icon.DraggingIcon()?.Find(Hint)?.Active = false;
    }

    /// <summary>Back in the store room the hint goes on; aboard it has done its work.</summary>
    public void OnDragEnd(Draggable icon)
    {
        if (icon.Get<ItemIcon>() is not { Item: { } item })
            return;
        if (item.Context == InventoryItemBase.Grid)
            icon.Object.Find(Hint)?.Active = true;
        else if (icon.Object.Find(Hint) != null)
            DestroyIconAnimation();
    }
}
