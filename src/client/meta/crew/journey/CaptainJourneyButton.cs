using Zorth.Engine;

namespace Zorth.Client.Meta.Crews;

/// <summary>Opens the list of player levels when the player's name in the harbour is clicked.</summary>
public sealed class CaptainJourneyButton : Behaviour
{
    public void Clicked() => CaptainJourneyDialog.Create().Show();
}
