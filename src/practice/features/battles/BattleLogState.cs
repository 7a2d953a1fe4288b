namespace Zorth.Practice;

/// <summary>The player's past battles, newest first; part of the account.</summary>
[Formerly("Logbook")]
public sealed class BattleLogState
{
    public sealed class Battle
    {
        /// <summary>The battle in the log's list, as a message.</summary>
        public byte[] Entry = [];
        /// <summary>The battle on the details page, as a message.</summary>
        public byte[] Info = [];
    }

    [Formerly("Pages")]
    public List<Battle> Battles = [];

    /// <summary>The number of the battle that began last.</summary>
    public ulong LastId;

    /// <summary>Results that the player hasn't been sent yet, as messages.</summary>
    [Formerly("Untold")]
    public List<byte[]> News = [];

    /// <summary>Until then a battle may go on for a player whose connection was lost, and no second one does.</summary>
    public DateTimeOffset CrewIsBusyUntil;
}
