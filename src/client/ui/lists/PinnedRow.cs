using Zorth.Engine;

namespace Zorth.Client.Ui;

/// <summary>A copy of the player's own row, which stays at the edge of a list while the row itself is scrolled out of sight.</summary>
public sealed class PinnedRow : Behaviour
{
    [Bound] private RecyclingScroll m_list = null!;
    [Bound] private SceneObject m_row = null!;

    private bool m_isAbove;

    /// <summary>The index of the player's row in the list; -1 if it isn't there.</summary>
    public int Index { get; set; } = -1;

    /// <summary>The copy's component, so that the list's owner can fill it.</summary>
    public T Row<T>() where T : class => m_row.Require<T>();

    protected override void OnEnable() => Place();

    protected override void OnLateUpdate() => Place();

    private void Place()
    {
        var (height, room) = (m_list.EntryTemplate.Rect.Height, m_row.Parent!.Rect.Height);
        // Where the row would lie if the list had all the room.
        var top = height * Index - (m_list.Content?.AnchoredPosition.Y ?? 0) + (m_isAbove ? height : 0);
        var (isAbove, isBelow) = (Index >= 0 && top < 0, Index >= 0 && top + height > room + 1);
        m_row.Active = isAbove || isBelow;
        if (m_row.Active)
            m_row.Rect.MoveToInset(isAbove ? RectEdge.Top : RectEdge.Bottom, 0);
        m_isAbove = isAbove;
        m_list.LeaveRoom(isAbove ? height : 0, isBelow ? height : 0);
    }
}
