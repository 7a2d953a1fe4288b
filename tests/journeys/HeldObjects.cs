/*
 * Searches the object graph by reflection, starting from the static fields of the loaded Zorth
 * assemblies. Walk goes through it breadth first and hands each object to a visitor together with
 * the Step chain that led there. Destroyed uses this to name the ways to dead objects, and Largest
 * to add up array sizes by static field.
 */
using System.Reflection;
using System.Runtime.CompilerServices;
using Zorth.Engine;

namespace Zorth.Journeys;

/// <summary>What the game's static fields hold on to: destroyed objects, and how much.</summary>
internal static class HeldObjects
{
    /// <summary>
    /// DeclaredOnly leaves out inherited fields, so Fields climbs the base types itself. That also
    /// finds private fields of a base, which reflection doesn't return for the derived type.
    /// </summary>
    private const BindingFlags OwnFields = BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;

    private static readonly Dictionary<Type, FieldInfo[]> s_fields = [];
    private static readonly Dictionary<Type, int> s_sizes = [];
    /// <summary>
    /// The element type is known only at run time, so the generic method is closed over it by
    /// reflection, and s_sizes keeps each result.
    /// </summary>
    private static readonly MethodInfo s_sizeOf = typeof(Unsafe).GetMethod(nameof(Unsafe.SizeOf))!;

    /// <summary>
    /// Linked backwards to its origin, so a way costs one small object per field and its text is
    /// built only when needed.
    /// </summary>
    private sealed record Step(Step? From, string Name)
    {
        public string Root => From?.Root ?? Name;

        public override string ToString() => From == null ? Name : $"{From}.{Name}";
    }

    /// <summary>The ways that lead to destroyed objects, such as a static event whose listener has ended.</summary>
    public static List<string> Destroyed()
    {
        var found = new HashSet<string>();
        // The elements of an array share its way, so many dead ones of one type in the same list
        // give a single line.
        Walk((thing, way) => thing.IsAlive() || !found.Add($"{way} → {thing.GetType().Name}"));
        return [.. found.Order()];
    }

    /// <summary>Megabytes of arrays by the static field from which they are reached first, the largest first.</summary>
    public static List<(string Root, double Size)> Largest()
    {
        var sizes = new Dictionary<string, double>();
        Walk((thing, way) =>
        {
            // References count with their own size, not with what they point to. A million floats
            // of 4 bytes add 4.0 to their root.
            if (thing is Array array && array.GetType().GetElementType() is { IsPointer: false } element)
                sizes[way.Root] = sizes.GetValueOrDefault(way.Root) + array.LongLength * SizeOf(element) / 1e6;
            return true;
        });
        return [.. sizes.OrderByDescending(s => s.Value).Select(s => (s.Key, s.Value))];
    }

    /// <summary>Visits everything that can be reached, by the shortest way; the visitor says whether to look inside.</summary>
    private static void Walk(Func<object, Step, bool> visit)
    {
        // Compares by identity, so two equal objects are both visited, and cycles end.
        var seen = new HashSet<object>(ReferenceEqualityComparer.Instance);
        var queue = new Queue<(object Thing, Step Way)>();
        void Meet(object? thing, Step way)
        {
            // A struct comes boxed anew from each read, so its identity says nothing and it isn't
            // remembered. Cycles still end, as they have to pass through a reference.
            if (thing != null && !IsPlain(thing.GetType()) && (thing.GetType().IsValueType || seen.Add(thing)))
                queue.Enqueue((thing, way));
        }

        var own = AppDomain.CurrentDomain.GetAssemblies().Where(a => a.GetName().Name!.StartsWith("Zorth.", StringComparison.Ordinal));
        // Open generic types are left out, because their static fields can't be read without type
        // arguments.
        foreach (var type in own.SelectMany(a => a.GetTypes()).Where(t => !t.ContainsGenericParameters))
        {
            foreach (var field in type.GetFields(BindingFlags.Static | OwnFields).Where(f => !f.IsLiteral && !IsPlain(f.FieldType)))
                Meet(field.GetValue(null), new Step(null, $"{type.Name}.{field.Name}"));
        }
        // First in, first out: an object is met first by its shortest way, and that one sets its
        // root in Largest.
        while (queue.TryDequeue(out var next))
        {
            var (thing, way) = next;
            if (!visit(thing, way))
                continue;
            if (thing is Array array)
            {
                // Arrays of plain elements were already shown to the visitor, so boxing their
                // contents one by one is spared.
                foreach (var element in IsPlain(array.GetType().GetElementType()!) ? Array.Empty<object>() : array)
                    Meet(element, way);
                continue;
            }
            foreach (var field in Fields(thing.GetType()))
                Meet(field.GetValue(thing), new Step(way, field.Name));
        }
    }

    /// <summary>Nothing that could hold an object of the game, or nothing that holds it for good.</summary>
    private static bool IsPlain(Type type) =>
        type.IsPrimitive || type.IsEnum || type.IsPointer || type.IsByRefLike || type == typeof(string) || type.Namespace is "System.Numerics" || typeof(MemberInfo).IsAssignableFrom(type)
        || type.IsGenericType && (type.GetGenericTypeDefinition() == typeof(WeakReference<>) || type.GetGenericTypeDefinition() == typeof(ConditionalWeakTable<,>));

    private static FieldInfo[] Fields(Type type)
    {
        if (s_fields.TryGetValue(type, out var known))
            return known;
        var all = new List<FieldInfo>();
        for (var t = type; t != null && t != typeof(object); t = t.BaseType)
            all.AddRange(t.GetFields(BindingFlags.Instance | OwnFields).Where(f => !IsPlain(f.FieldType)));
        return s_fields[type] = [.. all];
    }

    private static int SizeOf(Type element) =>
        !element.IsValueType ? IntPtr.Size : s_sizes.TryGetValue(element, out var known) ? known : s_sizes[element] = (int)s_sizeOf.MakeGenericMethod(element).Invoke(null, null)!;
}
