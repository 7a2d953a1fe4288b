using Zorth.Engine;

namespace Zorth.Client.Ui;

/// <summary>Lets Escape click the button on the same object while its screen is the top one.</summary>
public sealed class BackButton : Behaviour
{
    protected override void OnEnable() => this.TakeEscape();

    protected override void OnUpdate()
    {
        if (TryGet<Button>(out var button) && button.Works && ScreenKeys.UseEscape(this))
            button.Click();
    }
}
