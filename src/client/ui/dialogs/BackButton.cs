using Zorth.Engine;

namespace Zorth.Client.Ui;

/// <summary>Escape presses this button while nothing lies above its screen.</summary>
public sealed class BackButton : Behaviour
{
    protected override void OnEnable() => this.TakeEscape();

    protected override void OnUpdate()
    {
        if (TryGet<Button>(out var button) && button.Works && ScreenKeys.UseEscape(this))
            button.Click();
    }
}
