using Zorth.Client.Battle.Sim;
using Zorth.Engine;

namespace Zorth.Client.Battle.Hud;

/// <summary>The button in the corner of a battle, which Escape presses too. It opens the options, or offers to skip a tutorial.</summary>
public sealed class BattleMenuButton : Behaviour
{
    public void Tapped() => Doors.Open(PlayedMap.MapData?.Type == Data.MapType.Type.TUTORIAL ? "tutorial-menu" : "options");

    protected override void OnEnable() => this.TakeKeys();

    protected override void OnUpdate()
    {
        if (ScreenKeys.UseEscape(this))
            Tapped();
    }
}
