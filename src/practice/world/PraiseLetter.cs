namespace Zorth.Practice;

/// <summary>A letter from a simulated captain to the player.</summary>
public sealed class PraiseLetter
{
    public uint From;
    public DateTimeOffset At;
    public string Text = "";
}
