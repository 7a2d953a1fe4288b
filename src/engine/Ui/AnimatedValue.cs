/*
 * Gives an animation one way to read and write properties of different types, by wrapping each in
 * a pair of delegates that work on a Vector4. Find resolves the path to an object and then matches
 * the name: built-in names first, then "Component.Field" through FindField, which uses reflection.
 * Smaller types use the leading components. A single number is read into all four, but only X is
 * written back. The delegates hold on to the object found, so the lookup isn't repeated in each
 * frame.
 */
using System.Numerics;

namespace Zorth.Engine;

/// <summary>A property that an animation changes: found by name once, then written in each frame.</summary>
internal sealed class AnimatedValue(Func<Vector4> get, Action<Vector4> set)
{
    /// <summary>The value before the animation.</summary>
    public readonly Vector4 First = get();

    public Vector4 Get() => get();

    public void Set(Vector4 value) => set(value);

    private static Vector4 Wide(Vector2 v) => new(v, 0, 0);

    private static Vector2 Two(Vector4 v) => new(v.X, v.Y);

    private static Vector3 Three(Vector4 v) => new(v.X, v.Y, v.Z);

    /// <summary>
    /// Finds a property of the object at a path; null if there is none. Names are "at", "size", "scale", "turn", "opacity", "colour", "active",
    /// "fill", the edges and sizes of a rectangle ("left", "width"…), or "Component.Field". Positions on a canvas are relative to the object's
    /// original one.
    /// </summary>
    public static AnimatedValue? Find(SceneObject root, string path, string what)
    {
        // An empty path means the root itself.
        if ((path.Length == 0 ? root : root.Find(path)) is not { } o)
            return null;
        var transform = o.Transform;
        switch (what)
        {
            // The rectangle cases must stand before the general ones of the same name, since the
            // first match wins.
            case "at" when transform is RectTransform rect:
                // The position at the time of the lookup becomes zero. With a start of (100, 50),
                // writing (10, 0) gives (110, 50), and First is zero. A new lookup in the middle
                // of a movement would take the moved position as its start.
                var start = rect.AnchoredPosition;
                return new AnimatedValue(() => Wide(rect.AnchoredPosition - start), v => rect.AnchoredPosition = start + Two(v));
            case "at":
                return new AnimatedValue(() => new Vector4(transform.LocalPosition, 0), v => transform.LocalPosition = Three(v));
            case "size" when transform is RectTransform rect:
                return new AnimatedValue(() => Wide(rect.SizeDelta), v => rect.SizeDelta = Two(v));
            case "left" or "bottom" when transform is RectTransform rect:
                var low = what == "left" ? 0 : 1;
                return new AnimatedValue(() => new Vector4(rect.OffsetMin.On(low)), v => rect.OffsetMin = rect.OffsetMin.With(low, v.X));
            case "right" or "top" when transform is RectTransform rect:
                var high = what == "right" ? 0 : 1;
                // The sign is turned so that positive values move the edge inwards, as they do for
                // "left" and "bottom": 20 is stored as -20 and read back as 20.
                return new AnimatedValue(() => new Vector4(-rect.OffsetMax.On(high)), v => rect.OffsetMax = rect.OffsetMax.With(high, -v.X));
            case "width" or "height" when transform is RectTransform rect:
                var axis = what == "width" ? 0 : 1;
                return new AnimatedValue(() => new Vector4(rect.SizeDelta.On(axis)), v => Resize(rect, axis, v.X));
            case "scale":
                return new AnimatedValue(() => new Vector4(transform.LocalScale, 1), v => transform.LocalScale = Three(v));
            case "turn" when transform is RectTransform:
                // Only the Z angle is animated here; writing sets the other two to zero.
                return new AnimatedValue(() => new Vector4(transform.LocalAngles.Z), v => transform.LocalAngles = new Vector3(0, 0, v.X));
            case "turn":
                return new AnimatedValue(() => new Vector4(transform.LocalAngles, 0), v => transform.LocalAngles = Three(v));
            case "active":
                // A switch has no values in between, so it flips when the animation passes one
                // half.
                return new AnimatedValue(() => new Vector4(o.Active ? 1 : 0), v => o.Active = v.X > 0.5f);
            case "opacity":
                // The lookup itself adds the group if the object has none, even before a value is
                // written.
                var group = o.GetOrAdd<ControlGroup>();
                return new AnimatedValue(() => new Vector4(group.Opacity), v => group.Opacity = v.X);
            // Without a graphic the case doesn't match, and as the name has no dot the result is
            // null.
            case "colour" when o.Get<Graphic>() is { } graphic:
                return new AnimatedValue(() => graphic.Colour.ToVector(), v => graphic.Colour = new Colour(v.X, v.Y, v.Z, v.W));
            case "fill" when o.Get<Image>() is { } image:
                return new AnimatedValue(() => new Vector4(image.Fill), v => image.Fill = v.X);
        }
        var dot = what.IndexOf('.');
        // The name is split at its first dot: "Image.Fill" becomes the type "Image" and the field
        // "Fill".
        return dot < 0 ? null : FindField(o, what[..dot], what[(dot + 1)..]);
    }

    /// <summary>Changes the size of a rectangle and keeps the edge in place to which it is anchored.</summary>
    private static void Resize(RectTransform rect, int axis, float size)
    {
        // With both anchors at one place the rectangle hangs on that place. A stretched one gets
        // 0.5, which leaves its position alone below.
        var pinned = rect.AnchorMin.On(axis) == rect.AnchorMax.On(axis) ? rect.AnchorMin.On(axis) : 0.5f;
        // This has to be taken before the new size is written, or the difference would be zero.
        var grown = size - rect.SizeDelta.On(axis);
        rect.SizeDelta = rect.SizeDelta.With(axis, size);
        // Growth spreads around the pivot, so the position makes up for it. Growing by 40 with the
        // pivot at 0.5 moves it by 20 when pinned at 0, and by -20 when pinned at 1.
        if (pinned is 0 or 1)
            rect.AnchoredPosition = rect.AnchoredPosition.With(axis, rect.AnchoredPosition.On(axis) + grown * (rect.Pivot.On(axis) - pinned));
    }

    private static AnimatedValue? FindField(SceneObject o, string type, string name)
    {
        // The type's short name must match exactly, so the name of a base class finds nothing. Of
        // several such components the first is taken.
        if (o.Components.FirstOrDefault(c => c.GetType().Name == type) is not { } component)
            return null;
        if (name == "Enabled")
            return new AnimatedValue(() => new Vector4(component.Enabled ? 1 : 0), v => component.Enabled = v.X > 0.5f);
        if (TypeFacts.Of(component.GetType()).Fields.FirstOrDefault(f => f.Name == name) is not { } field)
            return null;
        var kind = field.Info.FieldType;
        // Reads the field anew on each call and picks the conversion by the type of the value;
        // other types read as zero.
        Vector4 Get() => field.Get(component) switch
        {
            bool b => new Vector4(b ? 1 : 0),
            Vector2 v => Wide(v),
            Vector3 v => new Vector4(v, 0),
            Vector4 v => v,
            Colour c => c.ToVector(),
            IConvertible number => new Vector4(Convert.ToSingle(number, System.Globalization.CultureInfo.InvariantCulture)),
            _ => Vector4.Zero,
        };
        void Set(Vector4 value)
        {
            // The value must be boxed as the field's own type, so the choice goes by that type.
            // Whole numbers are rounded: 2.6 becomes 3 in an int field. Types that aren't covered
            // give null, and nothing is written.
            object? made = kind == typeof(bool) ? value.X > 0.5f
                : kind == typeof(Vector2) ? Two(value)
                : kind == typeof(Vector3) ? Three(value)
                : kind == typeof(Vector4) ? value
                : kind == typeof(Colour) ? new Colour(value.X, value.Y, value.Z, value.W)
                : kind == typeof(int) ? (int)MathF.Round(value.X)
                : kind.IsPrimitive ? Convert.ChangeType(value.X, kind, System.Globalization.CultureInfo.InvariantCulture) : null;
            if (made == null)
                return;
            field.Set(component, made);
            (component as Graphic)?.Redraw();
            // Writing a field by reflection runs no property setter, so the redraw and the new
            // layout are requested here.
            Layout.MarkDirty(o);
        }
        return new AnimatedValue(Get, Set);
    }
}
