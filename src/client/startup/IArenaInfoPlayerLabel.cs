using Zorth.Proto;

namespace Zorth.Client.Startup;

/// <summary>A line for one player on the loading screen.</summary>
public interface IArenaInfoPlayerLabel
{
    void Init(ArenaInfo.Player player);
}
