using Zorth.Engine;
using Zorth.UI;

namespace Zorth.Meta;

/// <summary>The harbour's big button.</summary>
public sealed class BattleButton : Behaviour
{
    public void Clicked() => Doors.Open("battle-menu");
}
