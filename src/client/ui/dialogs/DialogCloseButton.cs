using Zorth.Engine;

namespace Zorth.Client.Ui;

/// <summary>Closes the top dialog when its button is pressed. Escape works only for dialogs that have such a button.</summary>
public sealed class DialogCloseButton : Behaviour
{
    protected override void OnStart() => Require<Button>().Clicked.Add(() => DialogManager.Instance?.CloseCurrent());
}
