/*
 * Lays out children in equal cells, measuring and placing by index alone and ignoring what sizes
 * the children request. MeasureAcross must run first, because it refreshes Participants, on which
 * the other steps rely. MeasureDown and both placing steps derive the column count from the
 * rectangle's width, so that must be final by then.
 */
using System.Numerics;

namespace Zorth.Engine;

/// <summary>Arranges its children in a grid of equal cells.</summary>
public class GridLayout : LayoutGroup
{
    [Bound] private Vector2 m_cell = new(100);
    [Bound] private Vector2 m_spacing;
    [Bound] private int m_columns;
    [Bound] private int m_rows;
    [Bound] private bool m_downFirst;
    [Bound] private bool m_fillsWidth;
    [Bound] private bool m_keepsHeight;

    public Vector2 Cell { get => m_cell; set => Set(ref m_cell, value); }

    public Vector2 Spacing { get => m_spacing; set => Set(ref m_spacing, value); }

    /// <summary>The number of columns; 0 for as many as fit.</summary>
    public int Columns { get => m_columns; set => Set(ref m_columns, Math.Max(0, value)); }

    /// <summary>The number of rows, if the number of columns is 0.</summary>
    public int Rows { get => m_rows; set => Set(ref m_rows, Math.Max(0, value)); }

    /// <summary>Whether columns are filled before rows.</summary>
    public bool DownFirst { get => m_downFirst; set => Set(ref m_downFirst, value); }

    /// <summary>Whether cells are enlarged until they fill the width; their height grows in proportion.</summary>
    public bool FillsWidth { get => m_fillsWidth; set => Set(ref m_fillsWidth, value); }

    /// <summary>Whether cells that fill the width keep their height, as for rows of text.</summary>
    public bool KeepsHeight { get => m_keepsHeight; set => Set(ref m_keepsHeight, value); }

    private Vector2 CellSize
    {
        get
        {
            if (!m_fillsWidth || m_columns == 0 || m_cell.X <= 0)
                return m_cell;
            // Gaps are taken off before dividing: 500 wide without padding, 4 columns and spacing
            // 10 give (500 - 30) / 4 = 117.5. A 100 by 50 cell then becomes 58.75 high, unless it
            // keeps its height.
            var width = (Object.Rect.Width - Padding.Across - m_spacing.X * (m_columns - 1)) / m_columns;
            return width > 0 ? new Vector2(width, m_keepsHeight ? m_cell.Y : m_cell.Y * width / m_cell.X) : m_cell;
        }
    }

    /// <summary>
    /// Each column but the last brings a gap, so one gap is added before dividing: 320 wide with
    /// cells of 100 and spacing 10 gives 330 / 110 = 3. The 0.001 stops rounding from losing a
    /// column that just fits.
    /// </summary>
    private int ColumnsIn(float width) =>
        m_columns > 0 ? m_columns
        : m_rows > 0 ? (Participants.Count + m_rows - 1) / m_rows
        : Math.Max(1, (int)((width - Padding.Across + m_spacing.X + 0.001f) / Math.Max(1, m_cell.X + m_spacing.X)));

    private static float Length(int count, float cell, float gap) => count == 0 ? 0 : count * (cell + gap) - gap;

    public override void MeasureAcross()
    {
        base.MeasureAcross();
        var isFixed = m_columns > 0 || m_rows > 0;
        var most = isFixed ? ColumnsIn(0) : (int)Math.Ceiling(Math.Sqrt(Participants.Count));
        // Without fixed counts the grid can shrink to one column but prefers a roughly square
        // shape: 10 children prefer 4 columns.
        var least = isFixed ? most : Math.Min(1, Participants.Count);
        SetTotals(Padding.Across + (m_fillsWidth ? 0 : Length(least, m_cell.X, m_spacing.X)), Padding.Across + Length(most, m_cell.X, m_spacing.X), -1, 0);
    }

    public override void MeasureDown()
    {
        var columns = Math.Max(1, ColumnsIn(Object.Rect.Width));
        var rows = m_columns == 0 && m_rows > 0 ? m_rows : (Participants.Count + columns - 1) / columns;
        var height = Padding.Down + Length(rows, CellSize.Y, m_spacing.Y);
        SetTotals(height, height, -1, 1);
    }

    public override void PlaceAcross() => Place(0);

    public override void PlaceDown() => Place(1);

    private void Place(int axis)
    {
        var count = Participants.Count;
        var columns = Math.Max(1, ColumnsIn(Object.Rect.Width));
        var rows = Math.Max(1, (count + columns - 1) / columns);
        // Counts only occupied columns when their number is free, so that two children in room for
        // five are aligned as a block of two.
        var used = m_columns == 0 && m_rows == 0 ? Math.Min(columns, Math.Max(1, count)) : columns;
        var cell = CellSize;
        var start = axis == 0 ? StartOf(0, Length(used, cell.X, m_spacing.X)) : StartOf(1, Length(rows, cell.Y, m_spacing.Y));
        for (var i = 0; i < count; i++)
        {
            var child = Participants[i];
            if (child.Missing)
                continue;
            // With 5 children in 2 columns and 3 rows, child 3 lands in column 1, row 1, or in
            // column 1, row 0 if columns fill first. A missing child still uses up its index, so
            // its cell stays empty.
            var place = axis == 0 ? m_downFirst ? i / rows : i % columns : m_downFirst ? i % rows : i / columns;
            PlaceChild(child, axis, start + place * (cell.On(axis) + m_spacing.On(axis)), cell.On(axis));
        }
    }
}
