/*
 * Lays out a table in two steps per axis: measuring fills m_sizes with one Line per column or row
 * and reports the totals, then placing reads both back and shares out the size the table really
 * got. MeasureAcross has to run first, because it sets the number of lines on both axes, which the
 * later passes loop over. Cells aren't stored: At works out from the constraint and the start axis
 * which participant lies where.
 */
using System.Numerics;
using Zorth.Engine;

namespace Zorth.Client.Ui;

/// <summary>A table whose columns are as wide, and whose rows are as high, as their largest cell.</summary>
public sealed class TableLayoutGroup : LayoutGroup
{
    public enum LayoutConstraint
    {
        FixedColumnCount = 0,
        FixedRowCount = 1,
    }

    /// <summary>The order in which children fill the table.</summary>
    public enum Axis
    {
        Horizontal = 0,
        Vertical = 1,
    }

    private record struct Line(float Min, float Preferred, float Flexible);

    [Bound] private Vector2 m_spacing;
    [Bound] private bool m_controlChildWidth;
    [Bound] private bool m_controlChildHeight;
    [Bound] private bool m_forceExpandChildWidth;
    [Bound] private bool m_forceExpandChildHeight;
    [Bound] private LayoutConstraint m_constraint;
    [Bound] private Axis m_startAxis;
    [Bound] private int m_constraintCount = 2;
    /// <summary>
    /// Index 0 holds the columns and index 1 the rows, matching the axis numbers used throughout.
    /// </summary>
    private readonly List<Line>[] m_sizes = [[], []];

    public Vector2 Spacing { get => m_spacing; set => Set(ref m_spacing, value); }
    public bool ControlChildWidth { get => m_controlChildWidth; set => Set(ref m_controlChildWidth, value); }
    public bool ControlChildHeight { get => m_controlChildHeight; set => Set(ref m_controlChildHeight, value); }
    public bool ForceExpandChildWidth { get => m_forceExpandChildWidth; set => Set(ref m_forceExpandChildWidth, value); }
    public bool ForceExpandChildHeight { get => m_forceExpandChildHeight; set => Set(ref m_forceExpandChildHeight, value); }
    public LayoutConstraint Constraint { get => m_constraint; set => Set(ref m_constraint, value); }
    public Axis StartAxis { get => m_startAxis; set => Set(ref m_startAxis, value); }
    /// <summary>
    /// The count is a divisor in At and MeasureAcross, so the setter raises anything below 1 to 1.
    /// </summary>
    public int ConstraintCount { get => m_constraintCount; set => Set(ref m_constraintCount, Math.Max(1, value)); }

    private bool Controls(int axis) => axis == 0 ? m_controlChildWidth : m_controlChildHeight;

    private bool Expands(int axis) => axis == 0 ? m_forceExpandChildWidth : m_forceExpandChildHeight;

    /// <summary>The child in a cell, or null.</summary>
    private SceneObject? At(int row, int column)
    {
        // Rounds up so that a partly filled last line counts: 7 children in 2 columns need (7 + 1)
        // / 2 = 4 rows.
        var other = (Participants.Count + m_constraintCount - 1) / m_constraintCount;
        var (columns, rows) = m_constraint == LayoutConstraint.FixedColumnCount ? (m_constraintCount, other) : (other, m_constraintCount);
        // With 2 columns and 4 rows, row 1, column 1 is child 3 when filling horizontally and
        // child 5 when filling vertically.
        var index = m_startAxis == Axis.Horizontal ? row * columns + column : column * rows + row;
        return index < Participants.Count ? Participants[index] : null;
    }

    /// <summary>
    /// On axis 0 a line is a column, on axis 1 a row, so the arguments swap.
    /// </summary>
    private SceneObject? At(int axis, int line, int across) => axis == 0 ? At(across, line) : At(line, across);

    public override void MeasureAcross()
    {
        base.MeasureAcross();
        var fixedAxis = m_constraint == LayoutConstraint.FixedColumnCount ? 0 : 1;
        m_sizes[fixedAxis].Resize(m_constraintCount, default);
        m_sizes[1 - fixedAxis].Resize((Participants.Count + m_constraintCount - 1) / m_constraintCount, default);
        Measure(0);
    }

    public override void MeasureDown() => Measure(1);

    private void Measure(int axis)
    {
        var lines = m_sizes[axis];
        // Spacing lies only between lines; without lines, just the padding remains.
        var fixedPart = m_spacing[axis] * Math.Max(0, lines.Count - 1) + (axis == 0 ? Padding.Across : Padding.Down);
        var total = new Line(fixedPart, fixedPart, 0);
        for (var i = 0; i < lines.Count; i++)
        {
            var line = default(Line);
            for (var across = 0; across < m_sizes[1 - axis].Count; across++)
            {
                if (At(axis, i, across) is not { } child)
                    continue;
                var size = child.Rect.SizeDelta[axis];
                // A child whose size isn't controlled counts with its present size as both minimum
                // and preferred.
                var cell = Controls(axis) ? new Line(Layout.Min(child, axis), Layout.Preferred(child, axis), Layout.Flexible(child, axis)) : new Line(size, size, 0);
                // Empty cells never get here, so a line without children gains no flexible share.
                if (Expands(axis))
                    cell.Flexible = Math.Max(cell.Flexible, 1);
                // Each part takes its own maximum, so minimum and preferred size may come from
                // different cells.
                line = new Line(Math.Max(line.Min, cell.Min), Math.Max(line.Preferred, cell.Preferred), Math.Max(line.Flexible, cell.Flexible));
            }
            lines[i] = line;
            total = new Line(total.Min + line.Min, total.Preferred + line.Preferred, total.Flexible + line.Flexible);
        }
        // Keeps the preferred total from falling below the minimum, which Place relies on when it
        // divides by their difference.
        SetTotals(total.Min, Math.Max(total.Min, total.Preferred), total.Flexible, axis);
    }

    public override void PlaceAcross() => Place(0);

    public override void PlaceDown() => Place(1);

    private void Place(int axis)
    {
        var size = Object.Rect.Size[axis];
        var (min, preferred, flexible) = (TotalMin(axis), TotalPreferred(axis), TotalFlexible(axis));
        float at = axis == 0 ? Padding.Left : Padding.Top;
        // Alignment moves the whole table only if no line can take up the spare room.
        if (flexible == 0 && size > preferred)
            at += (size - preferred) * AlignmentOn(axis);
        // How far lines grow from minimum to preferred: totals of 100 and 200 with a size of 150
        // give 0.5. Equal totals would divide by zero.
        var share = min == preferred ? 0 : Math.Clamp((size - min) / (preferred - min), 0, 1);
        // Room beyond the preferred total per unit of flexibility: 60 spare with a total
        // flexibility of 3 gives 20.
        var extra = size > preferred && flexible > 0 ? (size - preferred) / flexible : 0;
        for (var i = 0; i < m_sizes[axis].Count; i++)
        {
            var line = m_sizes[axis][i];
            var length = line.Min + share * (line.Preferred - line.Min) + extra * line.Flexible;
            for (var across = 0; across < m_sizes[1 - axis].Count; across++)
            {
                if (At(axis, i, across) is not { } child)
                    continue;
                // A controlled child is stretched to the line; another keeps its size and is
                // aligned within it, so 60 in a line of 100 at alignment 0.5 starts 20 in.
                if (Controls(axis))
                    PlaceChild(child, axis, at, length);
                else
                    PlaceChild(child, axis, at + AlignmentOn(axis) * (length - child.Rect.SizeDelta[axis]));
            }
            at += length + m_spacing[axis];
        }
    }
}
