using Zorth.Engine;

namespace Zorth.Meta;

/// <summary>The harbour's big button.</summary>
public sealed class BattleButton : Behaviour
{
    public void Clicked() => BattleMenu.Create().Show();
}
