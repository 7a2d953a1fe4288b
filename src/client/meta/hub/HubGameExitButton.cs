using Zorth.Client.Ui;
using Zorth.Engine;

namespace Zorth.Client.Meta.Hub;

/// <summary>Asks whether the player wants to quit the game when Escape is pressed in the harbour.</summary>
public sealed class HubGameExitButton : Behaviour
{
    protected override void OnEnable() => this.TakeKeys();

    protected override void OnUpdate()
    {
        if (!ScreenKeys.UseEscape(this))
            return;
        var dialog = ConfirmationDialog.Create();
        dialog.SetTitle("MB_EXIT");
        dialog.SetText("MI_EXIT_CONFIRMATION");
        dialog.SetButtonText("MB_EXIT");
        dialog.SetOk(GameLoop.Quit);
        dialog.Show();
    }
}
