namespace Zorth.Practice;

/// <summary>Sets when a feature sends its state after the player has entered the harbour.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class HubOrderAttribute(HubStep step) : Attribute
{
    public HubStep Step { get; } = step;
}
