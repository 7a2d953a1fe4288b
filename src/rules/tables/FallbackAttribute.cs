using System.Reflection;

namespace Zorth.Rules.Tables;

/// <summary>Marks the member that an enumeration column takes for a name it doesn't know.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class FallbackAttribute : Attribute
{
    /// <summary>The first marked member, else the one named "FALLBACK", else nothing.</summary>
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
