namespace Zorth.Practice;

/// <summary>When a feature sends its state after the player has come to the harbour.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class HubOrderAttribute(HubStep step) : Attribute
{
    public HubStep Step { get; } = step;
}
