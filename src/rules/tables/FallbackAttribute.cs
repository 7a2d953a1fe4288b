using System.Reflection;

namespace Zorth.Rules.Tables;

/// <summary>Marks the member of an enumeration that stands for unknown names in a table's column.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class FallbackAttribute : Attribute
{
    /// <summary>The value of the marked member or, without one, of a member named "FALLBACK"; null if there is neither.</summary>
    public static int? GetFallbackValue(Type type)
    {
        foreach (var field in type.GetFields(BindingFlags.Public | BindingFlags.Static))
        {
            if (field.IsDefined(typeof(FallbackAttribute), false))
                return Convert.ToInt32(field.GetRawConstantValue());
        }
        return type.GetField("FALLBACK") is { IsLiteral: true } named ? Convert.ToInt32(named.GetRawConstantValue()) : null;
    }
}
