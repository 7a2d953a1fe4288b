using Zorth.Engine;

namespace Zorth.Client.Ui;

/// <summary>Closes the top dialog when its button is pressed. Only a dialog that has one hears Escape.</summary>
public sealed class DialogCloseButton : Behaviour
{
    protected override void OnStart() => Require<Button>().Clicked.Add(() => DialogManager.Instance?.CloseCurrent());
}
