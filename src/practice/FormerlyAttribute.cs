namespace Zorth.Practice;

/// <summary>Lists the names that a class or member of the stored account had before, the latest first, so that older accounts still load.</summary>
[AttributeUsage(AttributeTargets.Class | AttributeTargets.Field | AttributeTargets.Property)]
public sealed class FormerlyAttribute(params string[] names) : Attribute
{
    public IReadOnlyList<string> Names => names;
}
