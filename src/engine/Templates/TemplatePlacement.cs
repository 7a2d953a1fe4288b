/*
 * Applies turn and scale to objects of both kinds; a plain transform then takes only its position,
 * while a RectTransform goes on to pivot, size, anchors and edges. The order counts: Axis works
 * from the pivot, size and anchors already set, once across and once up, and "at" comes last, so
 * that it overrides the position found from the edges. An attribute that is missing, or whose
 * placeholder has no value, changes nothing.
 */
using System.Numerics;
using System.Xml.Linq;

namespace Zorth.Engine;

/// <summary>
/// Sets the position and size of an object by the attributes of its element. On a canvas two opposite edges stretch the object, one edge pins it
/// there, and none centres it; "fill" sets all four. Without a given size the pivot is put at the pinned edge, so that the object grows away from it.
/// </summary>
internal static class TemplatePlacement
{
    public static void Apply(SceneObject o, XElement element, TemplateScope scope, Func<(string Text, TemplateScope Scope, XObject At), float> number)
    {
        float? One(string name) => element.Attribute(name) is { } a && scope.Resolve(a) is { } value ? number(value) : null;
        // The placeholder is resolved before the text is split, so that one "$word" can stand for
        // several numbers. Each part keeps the scope and attribute in which the text was written.
        float[]? Many(string name)
        {
            if (element.Attribute(name) is not { } a || scope.Resolve(a) is not { } value)
                return null;
            return [.. value.Text.Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(part => number((part, value.Scope, value.At)))];
        }

        if (Many("turn") is { } turn)
            o.Transform.LocalAngles = turn.Length == 1 ? new Vector3(0, 0, turn[0]) : Three(turn);
        // Two numbers leave the depth at 1; Three would fill it with 0 and flatten the object.
        if (Many("scale") is { } scale)
            o.Transform.LocalScale = scale.Length == 1 ? new Vector3(scale[0]) : scale.Length == 2 ? new Vector3(scale[0], scale[1], 1) : Three(scale);
        if (o.Transform is not RectTransform rect)
        {
            if (Many("at") is { } at)
                o.Transform.LocalPosition = Three(at);
            return;
        }

        if (Many("pivot") is { Length: 2 } pivot)
            rect.Pivot = new Vector2(pivot[0], pivot[1]);
        if (Many("size") is { Length: 2 } size)
            rect.SizeDelta = new Vector2(size[0], size[1]);
        if (Many("anchors") is { } anchors)
        {
            rect.AnchorMin = new Vector2(anchors[0], anchors[1]);
            rect.AnchorMax = anchors.Length == 4 ? new Vector2(anchors[2], anchors[3]) : rect.AnchorMin;
        }
        var fill = One("fill");
        var pivotGiven = element.Attribute("pivot") != null;
        Axis(rect, 0, One("left") ?? fill, One("right") ?? fill, One("width"), pivotGiven);
        Axis(rect, 1, One("bottom") ?? fill, One("top") ?? fill, One("height"), pivotGiven);
        if (Many("at") is { Length: >= 2 } place)
            rect.AnchoredPosition = new Vector2(place[0], place[1]);
    }

    private static Vector3 Three(float[] parts) => new(parts.ElementAtOrDefault(0), parts.ElementAtOrDefault(1), parts.ElementAtOrDefault(2));

    private static void Axis(RectTransform rect, int axis, float? low, float? high, float? size, bool pivotGiven)
    {
        var (min, max, pivot, at, delta) = (rect.AnchorMin, rect.AnchorMax, rect.Pivot, rect.AnchoredPosition, rect.SizeDelta);
        if (low != null && high != null)
        {
            (min[axis], max[axis]) = (0, 1);
            // The size counts from the stretched anchors: edges of 10 and 20 with a pivot of 0.5
            // give a delta of -30 and a position of 10 - 15 = -5.
            delta[axis] = -low.Value - high.Value;
            at[axis] = low.Value + delta[axis] * pivot[axis];
        }
        else if (low != null || high != null)
        {
            var atHigh = high != null;
            if (size == null && !pivotGiven)
                pivot[axis] = atHigh ? 1 : 0;
            // The delta of a stretched axis is a difference from the span of its anchors, so it
            // can't serve as a size once they meet; 100 takes its place.
            if (min[axis] != max[axis] && size == null)
                delta[axis] = 100;
            min[axis] = max[axis] = atHigh ? 1 : 0;
            delta[axis] = size ?? delta[axis];
            // A right edge of 20, a width of 100 and a pivot of 0.5 give -20 - 50 = -70.
            at[axis] = atHigh ? -high!.Value - delta[axis] * (1 - pivot[axis]) : low!.Value + delta[axis] * pivot[axis];
        }
        else if (size != null)
        {
            // Only a stretched axis is centred here; anchors that already meet keep their place
            // and the position stays.
            if (min[axis] != max[axis])
            {
                min[axis] = max[axis] = 0.5f;
                at[axis] = 0;
            }
            delta[axis] = size.Value;
        }
        (rect.AnchorMin, rect.AnchorMax, rect.Pivot, rect.AnchoredPosition, rect.SizeDelta) = (min, max, pivot, at, delta);
    }
}
