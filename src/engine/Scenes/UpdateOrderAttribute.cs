namespace Zorth.Engine;

/// <summary>Place of a behaviour within a stage of the frame; negative ones update before pointer events.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class UpdateOrderAttribute(int order) : Attribute
{
    /// <summary>What is typed into takes its keys before who else watches them.</summary>
    public const int Typing = -900;

    public int Order { get; } = order;
}
