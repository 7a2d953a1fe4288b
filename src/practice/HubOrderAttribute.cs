namespace Zorth.Practice;

/// <summary>Sets when a feature sends its state after the player has entered the harbour. Features that only answer requests need none.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class HubOrderAttribute(HubStep step) : Attribute
{
    public HubStep Step { get; } = step;
}
