using System.Numerics;
using Zorth.Client.Platform;
using Zorth.Client.Ui;
using Zorth.Engine;
using Layout = Zorth.Data.OfferContentGroup.Layout;
using Record = Zorth.Data.OfferContentGroup;

namespace Zorth.Client.Meta.Shops;

/// <summary>Shows the contents of an offer in one of six layouts.</summary>
public sealed class OfferContentGroup : Behaviour
{
    /// <summary>The height of the large cell at the top, as a share of the whole.</summary>
    private const float LargeShare = 0.62f;

    private const float Gap = 8;
    private const float HeaderLineHeight = 60;
    private const int MaxInRow = 4;
    private const int MaxBelow = 8;

    [Bound] private TextLocalizer m_name = null!;
    [Bound] private TextLocalizer m_promoText = null!;
    [Bound] private Image m_icon = null!;
    [Bound] private SceneObject m_details = null!;
    [Bound] private float m_headTop;
    [Bound] private SceneObject m_cells = null!;
    [Bound] private SceneObject m_cellTemplate = null!;

    /// <summary>Whether there are names below the pictures. Small cells have no space for them.</summary>
    [Bound] private bool m_showsNames = true;

    private Record m_record = null!;

    public void Prepare(Record record)
    {
        m_record = record;
        m_name.Object.Active = record.nameSpecified;
        m_name.TextID = record.name;
        m_promoText.Object.Active = record.promo_textSpecified;
        m_promoText.TextID = record.promo_text;
        m_icon.Sprite = record.iconSpecified ? SceneAssets.Get<Sprite>(record.icon) : null;
        m_icon.Object.Active = m_icon.Sprite != null;
        m_details.Active = record.details_typeSpecified;
        var head = record.promo_textSpecified ? 2 * HeaderLineHeight : record.nameSpecified || m_icon.Object.Active || m_details.Active ? HeaderLineHeight : 0;
        m_cells.Rect.OffsetMax = new Vector2(0, head == 0 ? 0 : -m_headTop - head);
        var places = PlacesOf(record.layout, record.cells.Count);
        if (places.Count != record.cells.Count)
        {
            Log.Error("Wrong number of cells provided for layout");
            return;
        }
        m_cells.DestroyChildren();
        for (var i = 0; i < places.Count; i++)
        {
            var cell = m_cellTemplate.Copy(m_cells).Require<OfferContentGroupCell>();
            cell.Object.Active = true;
            var rect = cell.Object.Rect;
            (rect.AnchorMin, rect.AnchorMax) = (places[i].From, places[i].To);
            (rect.OffsetMin, rect.OffsetMax) = (new Vector2(Gap), new Vector2(-Gap));
            cell.Prepare(record.cells[i], i == 0 && record.layout is Layout.FOUR_BOTTOM or Layout.THREE_LARGE_TOP, m_showsNames);
        }
    }

    /// <summary>The corners of each cell, as shares of the group's size from its lower left. Empty if the layout doesn't fit the number of cells.</summary>
    internal static IReadOnlyList<(Vector2 From, Vector2 To)> PlacesOf(Layout layout, int count)
    {
        static (Vector2, Vector2) At(float left, float bottom, float right, float top) => (new Vector2(left, bottom), new Vector2(right, top));
        const float foot = 1 - LargeShare;
        return layout switch
        {
            Layout.ONE => [At(0, 0, 1, 1)],
            Layout.TWO_VERTICAL => [At(0, 0.5f, 1, 1), At(0, 0, 1, 0.5f)],
            Layout.TWO_HORIZONTAL => [At(0, 0, 0.5f, 1), At(0.5f, 0, 1, 1)],
            Layout.THREE_LARGE_TOP => [At(0, foot, 1, 1), At(0, 0, 0.5f, foot), At(0.5f, 0, 1, foot)],
            Layout.FOUR_GRID => [At(0, 0.5f, 0.5f, 1), At(0.5f, 0.5f, 1, 1), At(0, 0, 0.5f, 0.5f), At(0.5f, 0, 1, 0.5f)],
            Layout.FOUR_BOTTOM when count is >= 2 and <= MaxBelow + 1 => [At(0, foot, 1, 1), .. Enumerable.Range(0, count - 1).Select(i => Below(i, count - 1, foot))],
            _ => [],
        };
    }

    /// <summary>The corners of a cell below the large one, in centred rows of up to four.</summary>
    private static (Vector2, Vector2) Below(int i, int count, float height)
    {
        var rows = (count + MaxInRow - 1) / MaxInRow;
        var row = i / MaxInRow;
        var inRow = Math.Min(MaxInRow, count - row * MaxInRow);
        // Three cells fill the whole width.
        var width = 1f / Math.Max(rows == 1 ? 3 : MaxInRow, inRow);
        var left = (1 - inRow * width) / 2 + i % MaxInRow * width;
        return (new Vector2(left, height * (rows - 1 - row) / rows), new Vector2(left + width, height * (rows - row) / rows));
    }

    /// <summary>Opens information about premium, or about the first item.</summary>
    public void DetailsClicked()
    {
        if (m_record.details_type == Record.DetailsType.SUBSCRIPTION_INFO)
            SubscriptionInfoDialog.Create().Show();
        else
            m_cells.GetInChildren<OfferContentGroupCell>()?.ShowInfo();
    }

    /// <summary>Shows the bought resources flying to their balances.</summary>
    public void SpawnGains()
    {
        if (!Object.ActiveInScene)
            return;
        foreach (var cell in m_cells.GetAllInChildren<OfferContentGroupCell>())
            cell.SpawnGain();
    }
}
