using Zorth.Proto;

namespace Zorth.Client.Startup;

/// <summary>Shows one player of the coming battle on the loading screen.</summary>
public interface IArenaInfoPlayerLabel
{
    void Init(ArenaInfo.Player player);
}
