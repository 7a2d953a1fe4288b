using Zorth.Engine;

namespace Zorth.Client.Meta.Hub;

/// <summary>The harbour's big button.</summary>
public sealed class BattleButton : Behaviour
{
    public void Clicked() => Doors.Open("battle-menu");
}
