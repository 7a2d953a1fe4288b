namespace Zorth.Practice;

/// <summary>The name under which older accounts keep this part, or this member of one.</summary>
[AttributeUsage(AttributeTargets.Class | AttributeTargets.Field | AttributeTargets.Property)]
public sealed class FormerlyAttribute(string name) : Attribute
{
    public string Name => name;
}
