namespace Zorth.Practice;

/// <summary>The order in which the client must get the state of a hub visit: later steps refer to things of earlier ones.</summary>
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
