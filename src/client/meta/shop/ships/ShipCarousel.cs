using Zorth.Client.Items;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Shops;

/// <summary>A scrolling list of all ships in the shop. The one in the middle is shown in the harbour, where the player can turn it.</summary>
public sealed class ShipCarousel : Behaviour
{
    [Bound] private ScrollView m_shipsScroll = null!;
    [Bound] private SnappingScroll m_snappingScroll = null!;
    [Bound] private SceneObject m_shipEntry = null!;
    [Bound] private ControlGroup m_nextButton = null!;
    [Bound] private ControlGroup m_previousButton = null!;
    [Bound] private TextLocalizer m_shipName = null!;
    [Bound] private HubCameraController m_turn = null!;
    private readonly List<ShopShipEntry> m_entries = [];
    private List<ShipRow> m_ships = [];
    private ShipyardView? m_berth;
    private SceneObject? m_figure;
    private int m_currentIndex = -1;
    private float m_arrangedWidth;

    /// <summary>Raised when another ship is selected, and when the page is opened again.</summary>
    public event Action? Chosen;

    /// <summary>Whether the arrow buttons lead from the last ship to the first.</summary>
    public bool IsRound { get; set; }

    /// <summary>The selected ship; null at first.</summary>
    public ShipRow? Ship => m_ships.ElementAtOrDefault(m_currentIndex);

    private float Last => Math.Max(1, m_ships.Count - 1);

    protected override void OnCreate()
    {
        m_ships = ShopController.Ships;
        var content = m_shipsScroll.Content!.Object;
        foreach (var ship in m_ships)
        {
            var (entry, place) = (m_shipEntry.Copy(content).Require<ShopShipEntry>(), m_entries.Count);
            entry.Object.Name = ship.IDText;
            entry.Prepare(ship, () => ScrollTo(place));
            m_entries.Add(entry);
        }
        m_snappingScroll.FakeChildCount = m_ships.Count;
        m_berth = Scenes.FindOne<ShipyardView>(true);
        m_turn.ShipRoot = m_berth?.Sample;
    }

    protected override void OnEnable()
    {
        Choose();
    }

    protected override void OnDisable()
    {
        if (m_berth.IsAlive())
            m_berth.ShowSample(null);
    }

    protected override void OnUpdate()
    {
        if (m_ships.Count == 0)
            return;
        Arrange();
        var centre = Math.Clamp(m_shipsScroll.HorizontalPosition * (m_ships.Count - 1), 0, m_ships.Count - 1);
        for (var i = 0; i < m_entries.Count; i++)
            m_entries[i].SetSelected(Math.Clamp(1 - Math.Abs(i - centre), 0, 1));
        // After a click the target is selected at once, and not each ship on the way.
        if (m_snappingScroll is { Dragging: false, ScrollInitiatedByClicking: true })
            centre = Math.Clamp(m_snappingScroll.ScrollEndPosition * (m_ships.Count - 1), 0, m_ships.Count - 1);
        var index = (int)MathF.Round(centre);
        UIUtils.SetInteractable(m_previousButton, IsRound || index > 0);
        UIUtils.SetInteractable(m_nextButton, IsRound || index < m_ships.Count - 1);
        if (index == m_currentIndex)
            return;
        m_currentIndex = index;
        Choose();
    }

    /// <summary>Places the entries, with space at both ends, so that the first and the last ship can be scrolled to the middle, too.</summary>
    private void Arrange()
    {
        var (view, width) = (m_shipsScroll.Viewport.Width, m_shipEntry.Rect.Width);
        if (view == m_arrangedWidth)
            return;
        m_arrangedWidth = view;
        m_shipsScroll.Content!.SetWidth(view + (m_ships.Count - 1) * width);
        for (var i = 0; i < m_entries.Count; i++)
            m_entries[i].Object.Rect.SetInset(RectEdge.Left, (view - width) / 2 + i * width, width);
    }

    private void ScrollTo(int index) => m_snappingScroll.ScrollTo(Math.Clamp(index, 0, m_ships.Count - 1) / Last, false, true);

    /// <summary>Selects a ship, if it is in the list.</summary>
    public void Show(string shipType)
    {
        if (m_ships.FindIndex(ship => ship.IDText == shipType) is var place and >= 0)
            ScrollTo(place);
    }

    public void NextClicked() => Step(1);

    public void PreviousClicked() => Step(-1);

    private void Step(int by) => ScrollTo(IsRound ? (m_currentIndex + by + m_ships.Count) % m_ships.Count : m_currentIndex + by);

    private void Choose()
    {
        if (Ship is not { } ship || !m_berth.IsAlive())
            return;
        m_shipName.SetTextAndArguments(ship.Name);
        var gun = StaticData.GetConfigStringOrDefault("SHOP_SHIP_WEAPON", "CANNON_BLAST_R1_E1");
        m_figure = ShipFigure.Make(ship, BaseItemRow.GetRow<ItemRow>(gun)?.Prefab);
        m_figure.ForceLODInAllChildren(0);
        m_berth.ShowSample(m_figure);
        Chosen?.Invoke();
    }

    /// <summary>Shows the ship with a skin; null for the applied one.</summary>
    public void ShowSkin(ShipSkinsRow? skin)
    {
        if (!m_figure.IsAlive() || m_figure.Get<ShipSkinHelperComponent>() is not { } hull)
            return;
        if ((skin ?? ShipSkinsUtils.GetAppliedSkinFromInventory(Ship?.IDText)) is { } shown)
            hull.ApplySkin(shown.Texture);
        else
            hull.ResetToDefaultSkin();
    }
}
