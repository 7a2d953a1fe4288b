namespace Zorth.Practice;

/// <summary>Stores what tells a wrong clock of the machine from a right one; part of the account.</summary>
public sealed class ClockState
{
    /// <summary>
    /// When the game was played before the time in <see cref="LastPlayedState"/>, in Unix seconds. It stays when the account's times are moved, since it is compared
    /// with the clock.
    /// </summary>
    public long PlayedBefore;

    /// <summary>The latest time that the clock had shown before it was set back; null if it has come there again since.</summary>
    public DateTimeOffset? SetBackFrom;

    /// <summary>The time that it showed then.</summary>
    public DateTimeOffset SetBackTo;

    /// <summary>By how much the end of premium was moved back with it.</summary>
    public TimeSpan PremiumSetBack;
}
