using Zorth.Client.Accounts;
using Zorth.Rules.Tables;

namespace Zorth.Client.Items;

/// <summary>What the crew members add to the player's things; the crew keeps it.</summary>
public static class CrewTalents
{
    private sealed class State
    {
        public readonly ZorthEvent OnTalentsChanged = new();
        public readonly HashSet<string> UniqueTalents = [];
        public readonly List<CrewPerksRow> CrewPerks = [];
    }

    private static State My => Account.Current.Get<State>();

    public static ZorthEvent OnTalentsChanged => My.OnTalentsChanged;

    public static HashSet<string> UniqueTalents => My.UniqueTalents;

    /// <summary>One entry for every level that grants it.</summary>
    public static List<CrewPerksRow> CrewPerks => My.CrewPerks;
}
