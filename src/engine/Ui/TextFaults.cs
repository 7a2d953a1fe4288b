/*
 * Walks the interface of the current frame and reports texts that a player couldn't read properly.
 * Find creates an instance for one run and sends each sorted canvas through Walk, which hands
 * opacity, window and background down the tree and lets Judge check each visible label. Walk and
 * Judge also add what they meet to m_seen in drawing order. FindOverlaps needs that list complete,
 * because things on a later canvas can cover texts of an earlier one.
 */
using System.Numerics;
using System.Text.RegularExpressions;

namespace Zorth.Engine;

/// <summary>For tests: finds unreadable texts in the current frame, such as texts that are cut, too small or missing, overlap others or leave their background.</summary>
public sealed partial class TextFaults
{
    /// <summary>Something visible, in drawing order: a text, or an object that covers what is behind it.</summary>
    private readonly record struct Seen(Rect Place, Label? Text, SceneObject Screen);

    /// <summary>
    /// What an object inherits from those above it. Changes are made on a copy, so they reach its
    /// own subtree but not its siblings.
    /// </summary>
    private readonly record struct Around(float Opacity, Rect Window, Rect? Ground, SceneObject Screen);

    /// <summary>
    /// In canvas units. A label's MinSize can lower this limit but not raise it: with 20 the text
    /// may shrink to 19.5, with 40 to 27.5.
    /// </summary>
    private const float LeastSize = 28;

    private readonly List<Seen> m_seen = [];
    private readonly List<string> m_found = [];

    /// <summary>
    /// Matches a key shown in place of its text, such as "MENU_START"; without an underscore, as in
    /// "OK", nothing matches.
    /// </summary>
    [GeneratedRegex(@"^[A-Z0-9]+_[A-Z0-9_]+$")]
    private static partial Regex Id();

    /// <summary>
    /// Matches the start of a tag, such as "&lt;b&gt;" or "&lt;/color", or of a placeholder, such
    /// as "{0". The word boundary keeps "&lt;bar&gt;" from counting as "&lt;b".
    /// </summary>
    [GeneratedRegex(@"</?(size|color|b|i|a|font)\b|\{\d")]
    private static partial Regex Markup();

    private TextFaults() { }

    /// <summary>Returns a line for each fault, with the text and its path in the tree.</summary>
    public static IReadOnlyList<string> Find()
    {
        var faults = new TextFaults();
        var screen = new Rect(0, 0, Device.ScreenWidth, Device.ScreenHeight);
        foreach (var canvas in CanvasDrawing.Sorted(null, false).ToArray())
            faults.Walk(canvas.Object, canvas, new Around(1, screen, null, canvas.Object), true);
        faults.FindOverlaps();
        return [.. faults.m_found.Distinct()];
    }

    /// <summary>
    /// Two opposite corners are enough as long as the matrix only moves and scales.
    /// </summary>
    private static Rect OnScreen(SceneObject o, Rect rect)
    {
        var matrix = o.Transform.WorldMatrix;
        var (a, b) = (Vector3.Transform(new Vector3(rect.Min, 0), matrix), Vector3.Transform(new Vector3(rect.Max, 0), matrix));
        return Rect.Between(new Vector2(a.X, a.Y), new Vector2(b.X, b.Y));
    }

    private void Walk(SceneObject o, Canvas canvas, Around around, bool isFirst)
    {
        // A nested canvas with its own order ends the walk here. The canvas that the walk starts
        // from is let through, or nothing on it would be checked.
        if (!o.Active || o.Transform is not RectTransform || !isFirst && o.Get<Canvas>() is { HasOwnOrder: true })
            return;
        // Opacities multiply: a group of 0.5 within another of 0.5 gives 0.25, but stays at 0.5 if
        // it ignores its parents.
        if (o.Get<ControlGroup>() is { Enabled: true } group)
            around = around with { Opacity = group.IgnoresParents ? group.Opacity : around.Opacity * group.Opacity };
        if (around.Opacity < 0.1f)
            return;
        foreach (var graphic in o.ComponentList.OfType<Graphic>().Where(g => g.Enabled && g.Alpha * g.Tint.A * around.Opacity > 0.1f))
        {
            if (graphic is Label label)
                Judge(label, canvas, around);
            else if (graphic is Image { Sprite.Recipe: { IsSymbol: false } recipe } && recipe.Layers.OfType<BoxLayer>().Any(b => b.Fill is { From.A: > 0.4f })
                && graphic.Alpha * graphic.Tint.A * around.Opacity > 0.4f)
            {
                var place = OnScreen(o, o.Rect.Rect);
                m_seen.Add(new Seen(place.Intersect(around.Window), null, around.Screen));
                // The background is kept unclipped, because Judge compares it with the unclipped
                // text. It holds for later graphics of this object and for its children.
                around = around with { Ground = place };
            }
            else if (graphic is Picture { Texture: not null })
                m_seen.Add(new Seen(OnScreen(o, o.Rect.Rect).Intersect(around.Window), null, around.Screen));
        }
        // This comes after the object's own graphics, so the mask clips only the children. Nested
        // masks leave only what they share.
        if (o.Get<Mask>() is { Enabled: true })
            around = around with { Window = around.Window.Intersect(OnScreen(o, o.Rect.Rect)) };
        // Each direct child of the canvas object counts as a screen, which everything below it
        // inherits.
        foreach (var child in o.ChildList)
            Walk(child, canvas, isFirst ? around with { Screen = child } : around, false);
    }

    private void Judge(Label label, Canvas canvas, Around around)
    {
        if (string.IsNullOrWhiteSpace(label.Text))
            return;
        var layout = label.Placed;
        var place = default(Rect?);
        for (var i = 0; i < layout.Lines.Count; i++)
        {
            // Heights go down from the start of the line: one that is 50 high and starts at y 300
            // has its letters between 290 and 259.
            var (start, line) = (label.LineStart(i), layout.Lines[i]);
            // The part of the line that letters cover.
            var part = Rect.Between(start - new Vector2(0, line.Height * 0.2f), start + new Vector2(line.Width, -line.Height * 0.82f));
            place = place is { } above ? Rect.Between(Vector2.Min(above.Min, part.Min), Vector2.Max(above.Max, part.Max)) : part;
        }
        var whole = OnScreen(label.Object, place!.Value);
        // A text that is scrolled or masked away entirely isn't judged; one that is partly visible
        // still is.
        var seen = whole.Intersect(around.Window);
        if (seen.Width <= 1 || seen.Height <= 1)
            return;
        m_seen.Add(new Seen(seen, label, around.Screen));
        void Tell(string what) => m_found.Add($"{what}: {Name(label)}");
        if (layout.IsCut && label.Overflow != TextOverflow.Cut)
            Tell("cut");
        if (layout.HasSplitWord)
            Tell("tears a word");
        if (!label.Rich && Markup().IsMatch(label.Text))
            Tell("shows its markup");
        if (Id().IsMatch(label.Text))
            Tell("has no text");
        // Three canvas units of tolerance, in pixels. The checks use the unclipped rectangle,
        // since a clipped one could never leave the window, and they look only at the left and
        // right sides.
        var slack = 3 * canvas.PixelsPerUnit;
        if (whole.Min.X < around.Window.Min.X - slack || whole.Max.X > around.Window.Max.X + slack)
            Tell("runs out of its window");
        else if (around.Ground is { } ground && ground.Contains(whole.Centre) && (whole.Min.X < ground.Min.X - slack || whole.Max.X > ground.Max.X + slack))
            Tell("runs out of its ground");
        // A smaller minimum size on the label is intended.
        if (layout.ShrinkFactor * label.Size * label.Transform.WorldScale.X / canvas.PixelsPerUnit < Math.Min(LeastSize, label.MinSize) - 0.5f)
            Tell("is too small");
    }

    /// <summary>
    /// For a text of 200 by 40 pixels, an object of the same screen that covers 100 by 30 of it is
    /// reported. One that covers 198 of the width hides it, and one that covers only 15 of the
    /// height is tolerated.
    /// </summary>
    private void FindOverlaps()
    {
        for (var i = 0; i < m_seen.Count; i++)
        {
            if (m_seen[i].Text is not { } text)
                continue;
            // Only later entries can lie over this text, as the list is in drawing order.
            for (var k = i + 1; k < m_seen.Count; k++)
            {
                // Less than 3 pixels in either direction counts as touching, not as overlapping.
                var shared = m_seen[i].Place.Intersect(m_seen[k].Place);
                if (shared.Width < 3 || shared.Height < 3)
                    continue;
                if (m_seen[k].Text is { } other)
                    m_found.Add($"lies over another: {Name(text)} / {Name(other)}");
                else
                {
                    // A text that is covered doesn't count. Other screens may cover this one.
                    if (m_seen[k].Screen == m_seen[i].Screen && shared.Width < m_seen[i].Place.Width - 3 && shared.Height > m_seen[i].Place.Height * 0.5f)
                        m_found.Add($"is covered in part: {Name(text)}");
                    // The search ends at the first object over the text, reported or not, so texts
                    // drawn on top of that object aren't taken for overlaps.
                    break;
                }
            }
        }
    }

    private static string Name(Label label) =>
        $"\"{label.Text}\" at {label.Object.Path}";
}
