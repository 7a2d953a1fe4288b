using Zorth.Data;

namespace Zorth.Rules.Tables;

/// <summary>The base of all perks: a change of one attribute of a ship or item.</summary>
public abstract class BasePerkRow : BaseRow
{
    public uint ID;
    public string? SkillGroup;
    public string? SkillGroupName;
    public PerksAttribute.Attribute? Attribute;
    public PerksAttributeOperation.Operation? AttributeOperation;
    public float? AttributeValue;
    public PerksType.Type Type;
    public PerksScope.Scope Scope;
}
