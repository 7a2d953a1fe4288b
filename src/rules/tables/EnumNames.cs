/*
 * Maps the names of an enumeration to int values by reading its members once. Column asks it for a
 * cell's name, then for the fallback. Matching is case-sensitive.
 */
namespace Zorth.Rules.Tables;

/// <summary>Finds members of an enumeration by name, aliases included; made once for each column.</summary>
internal sealed class EnumNames
{
    private readonly Dictionary<string, int> m_values = [];
    private readonly Type m_type;
    private readonly Lazy<int?> m_fallback;

    public EnumNames(Type type)
    {
        m_type = type;
        // Deferred until an unknown name turns up; false means creation takes no lock.
        m_fallback = new(() => FallbackAttribute.GetFallbackValue(type), false);
        var names = Enum.GetNames(type);
        var values = Enum.GetValuesAsUnderlyingType(type);
        // Both arrays are sorted by value in the same order, so equal indexes belong together. A
        // value outside the int range throws.
        for (var i = 0; i < names.Length; i++)
            m_values[names[i]] = Convert.ToInt32(values.GetValue(i));
        Unspecified = m_values.TryGetValue("UNSPECIFIED", out var value) ? value : null;
    }

    public string Name => m_type.Name;

    public int? Unspecified { get; }

    public int? Fallback => m_fallback.Value;

    public bool TryGet(string name, out int value) => m_values.TryGetValue(name, out value);
}
