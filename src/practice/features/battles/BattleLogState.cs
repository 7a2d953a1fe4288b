namespace Zorth.Practice;

/// <summary>The player's past battles, newest first; part of the account.</summary>
[Formerly("Logbook")]
public sealed class BattleLogState
{
    public sealed class Battle
    {
        /// <summary>The battle's line in the log, as a serialized message.</summary>
        public byte[] Entry = [];
        /// <summary>The battle's details, as a serialized message.</summary>
        public byte[] Info = [];
    }

    [Formerly("Pages")]
    public List<Battle> Battles = [];

    /// <summary>The id of the battle that began last.</summary>
    public ulong LastId;

    /// <summary>Results to send when the player is next in the harbour, as serialized messages.</summary>
    [Formerly("Untold")]
    public List<byte[]> News = [];

    /// <summary>The end of a battle that goes on for a player whose connection was lost. Until then no second one may.</summary>
    public DateTimeOffset CrewIsBusyUntil;
}
