using Zorth.Engine;

namespace Zorth.Client.Meta.Hub;

/// <summary>The harbour's button that opens the menu of battles.</summary>
public sealed class BattleButton : Behaviour
{
    public void Clicked() => Doors.Open("battle-menu");
}
