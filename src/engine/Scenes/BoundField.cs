/*
 * Finds a type's marked fields by reflection and gives each one the name and optional flag that go
 * with it, then reads or writes it on any instance.
 */
using System.Reflection;

namespace Zorth.Engine;

/// <summary>A field marked with <see cref="BoundAttribute"/>, with fast access to its value.</summary>
internal sealed class BoundField
{
    public readonly FieldInfo Info;
    public readonly string Name;
    public readonly bool Optional;

    private BoundField(FieldInfo info)
    {
        Info = info;
        var name = info.Name.StartsWith("m_", StringComparison.Ordinal) ? info.Name[2..] : info.Name;
        // Both "m_speed" and "speed" become "Speed".
        Name = char.ToUpperInvariant(name[0]) + name[1..];
        // A reference is optional unless its annotation forbids null, so one without annotations
        // counts as optional too.
        Optional = info.FieldType.IsValueType || new NullabilityInfoContext().Create(info).WriteState != NullabilityState.NotNull;
    }

    public object? Get(object owner) => Info.GetValue(owner);

    public void Set(object owner, object? value) => Info.SetValue(owner, value);

    public static BoundField[] Of(Type type)
    {
        var fields = new List<BoundField>();
        // Walks up the base types, since GetFields on a derived type omits their private fields.
        // Inserting at the front puts base fields first.
        for (var t = type; t != null && t != typeof(object); t = t.BaseType)
        {
            fields.InsertRange(0, t.GetFields(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly)
                .Where(f => f.IsDefined(typeof(BoundAttribute)))
                .Select(f => new BoundField(f)));
        }
        return [.. fields];
    }
}
