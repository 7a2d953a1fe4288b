using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Match;

namespace Zorth.Practice;

/// <summary>The player's past battles, newest first; part of the account.</summary>
[Formerly("Logbook")]
public sealed class BattleLogState
{
    public sealed class Page
    {
        /// <summary>What the list shows, and what the details do, as messages.</summary>
        public byte[] Entry = [];
        public byte[] Info = [];
    }

    public List<Page> Pages = [];

    /// <summary>Battles are numbered as they begin.</summary>
    public ulong LastId;

    /// <summary>How battles ended whose player couldn't be told, as messages.</summary>
    public List<byte[]> Untold = [];

    /// <summary>Until then another battle is fought for a player whose connection was lost.</summary>
    public DateTimeOffset CrewIsBusyUntil;
}
