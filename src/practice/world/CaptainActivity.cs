namespace Zorth.Practice;

/// <summary>What a simulated captain is doing.</summary>
public enum CaptainActivity
{
    /// <summary>Offline, or banned from the game.</summary>
    Away,

    Harbour,
    Battle,
}
