using Zorth.Engine;
using Zorth.UI;

namespace Zorth.Meta;

/// <summary>Leads back to the harbour.</summary>
public sealed class ShipyardBackButton : Behaviour
{
    public void OnClick()
    {
        if (GetInParents<HubView>() is { } view)
            view.Object.Active = false;
        DialogManager.Instance?.PopAllDialogs();
    }
}
