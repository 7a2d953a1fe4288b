namespace Zorth.Engine;

/// <summary>Sets when a behaviour is called within a stage of the frame; those with a negative order are updated before pointer events.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class UpdateOrderAttribute(int order) : Attribute
{
    /// <summary>The order of text fields, which handle keys before all others.</summary>
    public const int Typing = -900;

    public int Order { get; } = order;
}
