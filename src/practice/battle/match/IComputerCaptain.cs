namespace Zorth.Practice;

/// <summary>Steers and fires in a player's place.</summary>
public interface IComputerCaptain
{
    void Step();

    /// <summary>Their ship is afloat again.</summary>
    void Reset();
}
