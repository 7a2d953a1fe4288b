namespace Zorth.Practice;

/// <summary>A quest on a guild's board, with its progress.</summary>
/// <param name="Contributions">What each member has done for it, by user id.</param>
public sealed record GuildBoardQuest(QuestDetail Quest, uint Target, Dictionary<uint, float> Contributions)
{
    private const int TrophiesPerQuest = 10;

    /// <summary>The sum of all contributions, up to the target.</summary>
    public float Progress => Math.Min(Target, Contributions.Values.Sum());

    public bool IsDone => Contributions.Values.Sum() >= Target;

    /// <summary>Which simulated member completed it, and when; null if it was the player, or isn't completed.</summary>
    public (uint Member, DateTimeOffset At)? Completion { get; set; }

    /// <summary>The points that a member gets for their share of the quest; every quest gives about the same sum.</summary>
    public uint TrophiesOf(uint member) =>
        Contributions.GetValueOrDefault(member) is > 0 and var contribution ? (uint)Math.Max(1, MathF.Round(TrophiesPerQuest * Math.Min(contribution, Target) / Target)) : 0;
}
