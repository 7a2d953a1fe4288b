/*
 * Copies a tree of objects in two passes that share a map from each original to its copy. Build
 * first makes the objects and components without values and fills the map. Copy then sets the
 * bound fields, which works for references in any direction because the map is complete by then.
 */
using System.Collections;

namespace Zorth.Engine;

/// <summary>Copies an object with all below it. References between the copied objects point to the copies.</summary>
internal static class Copier
{
    public static SceneObject Copy(SceneObject source)
    {
        source.ThrowIfMissing();
        var map = new Dictionary<object, object>(ReferenceEqualityComparer.Instance);
        var copy = Build(source, map);
        // What isn't in the map lies outside the copied tree, so the copy refers to the same thing
        // as the original.
        object? Map(object? value) => value != null && map.TryGetValue(value, out var mapped) ? mapped : value;
        foreach (var (from, to) in map)
        {
            if (from is not Component component)
                continue;
            foreach (var field in TypeFacts.Of(component.GetType()).Fields)
                field.Set(to, CopyValue(field.Get(from), Map));
        }
        return copy;
    }

    private static SceneObject Build(SceneObject source, Dictionary<object, object> map)
    {
        var copy = new SceneObject(source.Name, source.Transform is RectTransform) { Tag = source.Tag, Layer = source.Layer };
        copy.SetActiveSilently(source.Active);
        map[source] = copy;
        foreach (var component in source.ComponentList)
        {
            if (component.Doomed)
                continue;
            // A new object already has its transform, so that one is used instead of adding a
            // second.
            var made = component is Transform ? copy.Transform : copy.AddSilently(component.GetType());
            made.SetEnabledQuietly(component.Enabled);
            map[component] = made;
        }
        foreach (var child in source.ChildList)
            copy.AdoptSilently(Build(child, map));
        return copy;
    }

    private static object? CopyValue(object? value, Func<object?, object?> map)
    {
        switch (value)
        {
            case null or string or ValueType:
                return value;
            case ICopied copied:
                return copied.Copy(map);
            case Array array:
                var copy = (Array)array.Clone();
                // Clone has already copied the elements; references among them must still be
                // mapped one by one.
                if (!array.GetType().GetElementType()!.IsValueType)
                {
                    for (var i = 0; i < copy.Length; i++)
                        copy.SetValue(CopyValue(copy.GetValue(i), map), i);
                }
                return copy;
            // A list gets a new instance, or the original and the copy would share later changes.
            case IList list when value.GetType().IsGenericType:
                var made = (IList)Activator.CreateInstance(value.GetType())!;
                foreach (var item in list)
                    made.Add(CopyValue(item, map));
                return made;
            default:
                return map(value);
        }
    }
}
