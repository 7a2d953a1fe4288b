namespace Zorth.Practice;

/// <summary>What a captain wrote to the player.</summary>
public sealed class Letter
{
    public uint From;
    public DateTimeOffset At;
    public string Text = "";
}

/// <summary>What captains wrote and nobody has delivered yet; part of the account.</summary>
public sealed class Letters
{
    public List<Letter> Waiting = [];
}
