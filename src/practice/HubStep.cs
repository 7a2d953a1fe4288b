namespace Zorth.Practice;

/// <summary>The order in which features send their state when the player enters the harbour: the messages of later steps refer to those of earlier ones.</summary>
public enum HubStep
{
    Presence,
    Balances,
    Inventory,
    ActiveShip,
    Crew,
    Calendar,
    Services,
    Events,
    Season,
    Friends,
    Chat,
    News,
    Others,
}
