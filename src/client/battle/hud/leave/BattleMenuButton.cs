using Zorth.Engine;
using Zorth.UI;

namespace Zorth.Battle;

/// <summary>The gear in the corner, and Escape while nothing else takes it: the options.</summary>
public sealed class BattleMenuButton : Behaviour
{
    public void Tapped() => Doors.Open("options");

    protected override void OnUpdate()
    {
        if (DialogManager.Instance is { } dialogs && !dialogs.IsShowingDialog() && BackKey.Use())
            Tapped();
    }
}
