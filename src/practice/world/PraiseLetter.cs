namespace Zorth.Practice;

/// <summary>What a captain wrote to the player.</summary>
public sealed class PraiseLetter
{
    public uint From;
    public DateTimeOffset At;
    public string Text = "";
}
