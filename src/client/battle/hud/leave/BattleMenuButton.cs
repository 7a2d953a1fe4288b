using Zorth.Client.Battle.Sim;
using Zorth.Engine;

namespace Zorth.Client.Battle.Hud;

/// <summary>The gear in the corner, and Escape while nothing else takes it: the options, or the way out of a tutorial.</summary>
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
