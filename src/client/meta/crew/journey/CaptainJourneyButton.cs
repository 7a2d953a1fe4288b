using Zorth.Engine;

namespace Zorth.Client.Meta.Crews;

/// <summary>The captain's plate in the harbour leads to the journey.</summary>
public sealed class CaptainJourneyButton : Behaviour
{
    public void Clicked() => CaptainJourneyDialog.Create().Show();
}
