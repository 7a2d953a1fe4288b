namespace Zorth.Practice;

/// <summary>The gifts in the player's inbox, and which letters were sent already; part of the account.</summary>
[Formerly("Presents")]
public sealed class InboxState
{
    /// <summary>The unclaimed gifts.</summary>
    public List<InboxGift> Waiting = [];

    /// <summary>The number of the newest letter or gift.</summary>
    [Formerly("Last")]
    public ulong LastId;

    /// <summary>Whether the welcome letter was sent.</summary>
    public bool IsWelcomed;

    /// <summary>The number of the season whose news were sent last.</summary>
    public uint Season;
}
