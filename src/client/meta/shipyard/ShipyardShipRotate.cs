using Zorth.Client.Ui;

namespace Zorth.Client.Meta.Shipyard;

/// <summary>Lets the player turn the ship in the shipyard, as in the harbour.</summary>
public sealed class ShipyardShipRotate : HubCameraController;
