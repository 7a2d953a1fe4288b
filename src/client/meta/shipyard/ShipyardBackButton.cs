using Zorth.Client.Ui;
using Zorth.Engine;

namespace Zorth.Client.Meta.Shipyard;

/// <summary>Closes the shipyard and returns to the harbour.</summary>
public sealed class ShipyardBackButton : Behaviour
{
    public void OnClick()
    {
        if (GetInParents<HubView>() is { } view)
            view.Object.Active = false;
        DialogManager.Instance?.PopAllDialogs();
    }
}
