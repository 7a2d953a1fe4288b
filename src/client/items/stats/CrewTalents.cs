using Zorth.Client.Accounts;
using Zorth.Rules.Tables;

namespace Zorth.Client.Items;

/// <summary>The bonuses that crew members give to the player's things. The crew's controller fills them in.</summary>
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

    /// <summary>The bonuses; one occurs once for every level that grants it.</summary>
    public static List<CrewPerksRow> CrewPerks => My.CrewPerks;
}
