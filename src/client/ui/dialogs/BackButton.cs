using Zorth.Engine;

namespace Zorth.UI;

/// <summary>Lets the back key press its button while no dialog is open.</summary>
public sealed class BackButton : Behaviour
{
    protected override void OnUpdate()
    {
        if (DialogManager.Instance?.IsShowingDialog() == true || GetInParents<ControlGroup>() is { TakesPointers: false })
            return;
        if (TryGet<Button>(out var button) && BackKey.Use())
            button.Clicked.Invoke();
    }
}
