using Zorth.Engine;

namespace Zorth.UI;

/// <summary>Closes the top dialog at a tap and at the back key.</summary>
public sealed class DialogCloseButton : Behaviour, IPointerClick
{
    public void OnPointerClick(PointerEvent e)
    {
        if (e.Button == MouseButton.Left)
            DialogManager.Instance?.CloseCurrent();
    }

    protected override void OnUpdate()
    {
        if (BackKey.Use())
            DialogManager.Instance?.CloseCurrent();
    }
}
