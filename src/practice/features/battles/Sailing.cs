using Zorth.Proto;

namespace Zorth.Practice;

/// <summary>What the player's ship does, handed to the sea that it sails on.</summary>
public sealed class Sailing : Feature
{
    private Helm? Helm => (Session.Map as SeaMap)?.Helms.FirstOrDefault(helm => helm.Session == Session);

    protected internal override void Start()
    {
        On<PhysUpdate>((message, frame) => Helm?.Take(message, frame));
        On<InputUpdate>((message, frame) => Helm?.Take(message, frame));
        On<AckSyncPhys>(_ => { });
    }
}
