using Zorth.Proto;

namespace Zorth.Practice;

/// <summary>Passes the client's position and steering on to the helm of the player's ship.</summary>
public sealed class Sailing : Feature
{
    private Helm? Helm => (Session.Map as SeaMap)?.Helms.FirstOrDefault(helm => helm.Session == Session);

    protected internal override void Start()
    {
        On<PhysUpdate>((message, frame) => Helm?.Receive(message, frame));
        On<InputUpdate>((message, frame) => Helm?.Receive(message, frame));
        On<AckSyncPhys>(_ => { });
    }
}
