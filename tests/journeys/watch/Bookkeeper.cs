namespace Zorth.Journeys;

/// <summary>Keeps the books in the harbour: what the player has, pays and is owed, at both ends.</summary>
public sealed class Bookkeeper(Journey journey) : Observer(journey)
{
    protected override void Look()
    {
    }
}
