namespace Zorth.Practice;

/// <summary>The names under which older accounts keep this part, or this member of one, the latest first.</summary>
[AttributeUsage(AttributeTargets.Class | AttributeTargets.Field | AttributeTargets.Property)]
public sealed class FormerlyAttribute(params string[] names) : Attribute
{
    public IReadOnlyList<string> Names => names;
}
