namespace Zorth.Practice;

/// <summary>A quest on a guild's board, with its progress.</summary>
/// <param name="By">What each member has done for it, by user id.</param>
public sealed record GuildBoardQuest(QuestDetail Quest, uint Need, Dictionary<uint, float> By)
{
    private const int Cups = 10;

    public float Done => Math.Min(Need, By.Values.Sum());

    public bool IsDone => By.Values.Sum() >= Need;

    /// <summary>Which simulated member completed it, and when; null if it was the player, or isn't completed.</summary>
    public (uint Member, DateTimeOffset At)? Finished { get; set; }

    /// <summary>The points that a member gets for their share of the quest; every quest gives about the same sum.</summary>
    public uint CupsOf(uint member) => By.GetValueOrDefault(member) is > 0 and var part ? (uint)Math.Max(1, MathF.Round(Cups * Math.Min(part, Need) / Need)) : 0;
}
