using System.Numerics;
using Zorth.Engine;

namespace Zorth.Client.Ui;

/// <summary>
/// A list of any length that keeps only as many entries as are seen: each moves on to the element that comes into view
/// and is filled anew. The entry template, header and footer lie in the content.
/// </summary>
public sealed class RecyclingScroll : ScrollView
{
    /// <summary>Fills an entry with the data of an element.</summary>
    public delegate void Populate(SceneObject go, int index);

    [Bound] private SceneObject m_entry = null!;
    [Bound] private int m_numberOfVisibleEntries = 12;
    [Bound] private RectTransform? m_header;
    [Bound] private RectTransform? m_footer;
    private readonly List<SceneObject> m_entries = [];
    private readonly List<int> m_indices = [];
    private float m_elementSize, m_headerSize;
    private int m_numElements;
    private Vector2? m_preparedFor;

    public event Populate? OnPopulate;

    public IReadOnlyList<SceneObject> Entries => m_entries;

    public SceneObject EntryTemplate => m_entry;

    private int Axis => Vertical ? 1 : 0;

    private RectEdge Start => Vertical ? RectEdge.Top : RectEdge.Left;

    private RectEdge End => Vertical ? RectEdge.Bottom : RectEdge.Right;

    private RectEdge Side => Vertical ? RectEdge.Left : RectEdge.Top;

    private static bool IsSame(float a, float b) => Math.Abs(b - a) < Math.Max(0.000001f * Math.Max(Math.Abs(a), Math.Abs(b)), 8 * float.Epsilon);

    private static void SetLength(RectTransform rect, int axis, float length)
    {
        if (axis == 0)
            rect.SetWidth(length);
        else
            rect.SetHeight(length);
    }

    /// <summary>Builds the list for a number of elements.</summary>
    /// <param name="resetPosition">Whether to scroll back to the start if the length changes.</param>
    public void Prepare(int numElements, bool resetPosition = true)
    {
        m_entry.Active = false;
        m_numElements = numElements;
        var (axis, content, view) = (Axis, Content!, Viewport.Size);
        m_preparedFor = view;
        var template = m_entry.Rect;
        var span = template.AnchorMax[axis] - template.AnchorMin[axis];
        m_elementSize = span != 0 ? view[axis] * span : template.Size[axis];
        m_headerSize = m_header?.Size[axis] ?? 0;
        if (!IsSame(content.Size[1 - axis], view[1 - axis]))
            content.SetInset(Side, 0, view[1 - axis]);
        var length = m_headerSize + m_elementSize * numElements + (m_footer?.Size[axis] ?? 0);
        if (!IsSame(content.Size[axis], length))
        {
            if (resetPosition)
                content.SetInset(Start, 0, length);
            else
                SetLength(content, axis, length);
            m_footer?.MoveToInset(End, 0);
        }

        var count = Math.Min(m_numberOfVisibleEntries, numElements);
        for (var i = 0; i < count; i++)
        {
            if (i == m_entries.Count)
            {
                m_entries.Add(m_entry.Copy(content.Object, m_entry.Name));
                m_indices.Add(-1);
            }
            m_entries[i].Active = true;
            SetLength(m_entries[i].Rect, 1 - axis, view[1 - axis]);
            SetLength(m_entries[i].Rect, axis, m_elementSize);
            m_indices[i] = i;
            Place(i, i);
        }
        for (var i = count; i < m_entries.Count; i++)
            m_entries[i].Active = false;
        Recycle();
    }

    private void Place(int slot, int index)
    {
        var entry = m_entries[slot];
        entry.Rect.MoveToInset(Side, 0);
        entry.Rect.MoveToInset(Start, m_headerSize + m_elementSize * index);
        OnPopulate?.Invoke(entry, index);
    }

    /// <summary>Scrolls an element to the middle, as far as the content allows.</summary>
    public void ScrollTo(int index)
    {
        var (view, length) = (Viewport.Size[Axis], Content!.Size[Axis]);
        var target = Math.Max(0, Math.Min(m_headerSize + (index + 0.5f) * m_elementSize - view / 2, length - view));
        Content.SetInset(Start, -target, length);
        StopMovement();
    }

    /// <summary>Leaves room free above and below the list. The entries stay where they are on the screen, also under a finger that drags them.</summary>
    public void LeaveRoom(float above, float below)
    {
        var (rect, content) = (Object.Rect, Content!);
        if (rect.OffsetMax.Y == -above && rect.OffsetMin.Y == below)
            return;
        var (gone, was, pointer) = (above + rect.OffsetMax.Y, content.AnchoredPosition.Y, Viewport.ToLocal(default));
        rect.OffsetMin = new Vector2(rect.OffsetMin.X, below);
        rect.OffsetMax = new Vector2(rect.OffsetMax.X, -above);
        var now = Math.Max(was + gone, Math.Min(was, 0));
        content.AnchoredPosition = new Vector2(content.AnchoredPosition.X, now);
        ShiftDrag(new Vector2(0, now - was), new Vector2(0, Viewport.ToLocal(default).Y - pointer.Y));
    }

    /// <summary>Updates the entries at once instead of at the end of the frame.</summary>
    /// <param name="repopulateAll">Whether to fill all entries again, not only those that came into view.</param>
    public void ForceUpdate(bool repopulateAll)
    {
        if (repopulateAll)
        {
            for (var i = 0; i < m_indices.Count; i++)
                m_indices[i] = -1;
        }
        Recycle();
    }

    protected override void OnLateUpdate()
    {
        base.OnLateUpdate();
        // The player has changed the window's shape: entries are as wide as the list.
        if (m_preparedFor is { } size && size != Viewport.Size)
            Prepare(m_numElements, false);
        Recycle();
    }

    private void Recycle()
    {
        if (m_entries.Count == 0 || m_elementSize <= 0)
            return;
        var at = Content!.LocalPosition;
        // Counted from the window's middle, where its pivot is, to the content's start.
        var scrolled = (Vertical ? at.Y : -at.X) - Viewport.Size[Axis] / 2 - m_headerSize;
        var first = (int)MathF.Floor(Math.Max(0, scrolled) / m_elementSize);
        var end = Math.Min(first + m_numberOfVisibleEntries, m_numElements);
        for (var index = first; index < end; index++)
        {
            var slot = index % m_numberOfVisibleEntries;
            if (slot >= m_indices.Count || m_indices[slot] == index)
                continue;
            m_indices[slot] = index;
            Place(slot, index);
        }
    }
}
