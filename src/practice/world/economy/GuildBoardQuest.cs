namespace Zorth.Practice;

/// <summary>One quest on a guild's board.</summary>
/// <param name="By">What each member has done for it.</param>
public sealed record GuildBoardQuest(QuestDetail Quest, uint Need, Dictionary<uint, float> By)
{
    private const int Cups = 10;

    public float Done => Math.Min(Need, By.Values.Sum());

    public bool IsDone => By.Values.Sum() >= Need;

    /// <summary>Who did the last bit, and when; null if that was the player, or nobody yet.</summary>
    public (uint Member, DateTimeOffset At)? Finished { get; set; }

    /// <summary>A member's share, counted in cups, so that quests of every kind compare.</summary>
    public uint CupsOf(uint member) => By.GetValueOrDefault(member) is > 0 and var part ? (uint)Math.Max(1, MathF.Round(Cups * Math.Min(part, Need) / Need)) : 0;
}
