namespace Zorth.Engine;

/// <summary>Place of a behaviour within a stage of the frame; negative ones update before pointer events.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class UpdateOrderAttribute(int order) : Attribute
{
    public int Order { get; } = order;
}
