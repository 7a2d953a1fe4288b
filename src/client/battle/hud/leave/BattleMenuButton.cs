using Zorth.Engine;
using Zorth.UI;

namespace Zorth.Battle;

/// <summary>The gear in the corner, and Escape while nothing else takes it: the options.</summary>
public sealed class BattleMenuButton : Behaviour
{
    public void Tapped() => Doors.Open("options");

    protected override void OnEnable() => this.TakeKeys();

    protected override void OnUpdate()
    {
        if (ScreenKeys.UseEscape(this))
            Tapped();
    }
}
