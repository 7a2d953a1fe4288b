using Zorth.Client.Ui;

namespace Zorth.Client.Meta.Shipyard;

/// <summary>Turns the shipyard's ship as the harbour's is turned.</summary>
public sealed class ShipyardShipRotate : HubCameraController;
