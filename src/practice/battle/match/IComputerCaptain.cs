namespace Zorth.Practice;

/// <summary>Steers and fires in a player's place.</summary>
public interface IComputerCaptain
{
    /// <summary>Steers and fires for one frame.</summary>
    void Step();

    /// <summary>Forgets targets and routes: the captain has a new ship.</summary>
    void Reset();
}
