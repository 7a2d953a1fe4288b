using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Client.Social.Profiles;

/// <summary>A player's ships, one a page. Parts of the ships on the neighbouring pages can be seen.</summary>
public sealed class PlayerInfoDialogShipList : Behaviour
{
    [Bound] private ScrollView m_scrollRect = null!;
    [Bound] private SnappingScroll m_pager = null!;
    [Bound] private PlayerInfoDialogShipEntry m_entry = null!;
    [Bound] private SceneObject m_dotsRoot = null!;
    [Bound] private MultiImage m_dot = null!;
    [Bound] private SceneObject m_previous = null!;
    [Bound] private SceneObject m_next = null!;
    private readonly List<PlayerInfoDialogShipEntry> m_pages = [];
    private readonly List<MultiImage> m_dots = [];
    private float m_shown = -1, m_width;

    /// <param name="activeShip">The position of the player's active ship, which is shown first.</param>
    public void Prepare(uint activeShip, IEnumerable<Item> items)
    {
        foreach (var page in m_pages)
            page.Object.Destroy();
        foreach (var dot in m_dots)
            dot.Object.Destroy();
        m_pages.Clear();
        m_dots.Clear();
        m_entry.Object.Active = m_dot.Object.Active = false;
        var ships = GroupByShip(items);
        for (var i = 0; i < ships.Count; i++)
        {
            var page = m_entry.Object.Copy(m_entry.Object.Parent, $"Ship {i}").Require<PlayerInfoDialogShipEntry>();
            page.Object.Active = true;
            page.Prepare(ships[i]);
            m_pages.Add(page);
            var dot = m_dot.Object.Copy(m_dotsRoot, $"Dot {i}").Require<MultiImage>();
            dot.Object.Active = ships.Count > 1;
            m_dots.Add(dot);
        }
        m_pager.FakeChildCount = ships.Count;
        Place(Math.Max(0, ships.FindIndex(ship => ship[0].context == (int)activeShip)));
    }

    /// <summary>Lays out the pages for the current width of the window, and scrolls to one of them.</summary>
    private void Place(float page)
    {
        var width = m_entry.Object.Rect.Width;
        m_width = m_scrollRect.Viewport.Width;
        for (var i = 0; i < m_pages.Count; i++)
            m_pages[i].Object.Rect.SetInset(RectEdge.Left, (m_width - width) / 2 + i * width, width);
        m_scrollRect.Content!.SetWidth(m_width + Math.Max(0, m_pages.Count - 1) * width);
        m_pager.ScrollTo(m_pages.Count < 2 ? 0 : page / (m_pages.Count - 1), true, false);
        m_shown = -1;
    }

    /// <summary>Groups the items by ship: each list begins with the ship. The ships have the same order as in the shop.</summary>
    private static List<List<Item>> GroupByShip(IEnumerable<Item> items)
    {
        var ships = new SortedDictionary<int, List<Item>>();
        foreach (var item in items.OrderBy(item => item.index))
        {
            if (BaseItemRow.GetRow<BaseItemRow>(item.type) == null)
                continue;
            var kind = BaseItemRow.GetType(item.type);
            if (kind == BaseItemRow.ItemCategory.Ship)
                ships[item.context] = [item];
            else if (kind == BaseItemRow.ItemCategory.Item && ships.TryGetValue(item.context, out var ship))
                ship.Add(item);
            else if (kind == BaseItemRow.ItemCategory.Item)
                Log.Warning($"Item {item.type} of a profile belongs to no ship");
        }
        return [.. ships.Values.OrderBy(ship => BaseItemRow.GetRow<ShipRow>(ship[0].type) is { } row ? row.ShopIndex ?? (uint)row.CaptainRequirement : 0)];
    }

    private float Page => m_pages.Count < 2 ? 0 : Math.Clamp(m_scrollRect.HorizontalPosition, 0, 1) * (m_pages.Count - 1);

    /// <summary>Scrolls by a number of pages, to the right if it is positive.</summary>
    public void Turn(int pages)
    {
        if (m_pages.Count > 1)
            m_pager.ScrollTo(Math.Clamp(MathF.Round(Page) + pages, 0, m_pages.Count - 1) / (m_pages.Count - 1), false, true);
    }

    protected override void OnLateUpdate()
    {
        // The window's size has changed.
        if (m_pages.Count > 0 && m_scrollRect.Viewport.Width != m_width)
            Place(Math.Max(MathF.Round(m_shown), 0));
        if (m_pages.Count == 0 || Page is var page && page == m_shown)
            return;
        m_shown = page;
        var current = (int)MathF.Round(page);
        for (var i = 0; i < m_pages.Count; i++)
        {
            m_pages[i].Show(i - page);
            m_dots[i].SetSprite(i == current ? 1 : 0);
        }
        m_previous.Active = current > 0;
        m_next.Active = current < m_pages.Count - 1;
    }
}
