namespace Zorth.Journeys;

/// <summary>Looks out in battles: what steers the player against the sea as the server has it.</summary>
public sealed class Lookout(Journey journey) : Observer(journey)
{
    protected override void Look()
    {
    }
}
