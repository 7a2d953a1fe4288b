namespace Zorth.Practice;

/// <summary>The unclaimed gifts in the player's inbox, and which letters were sent already; part of the account.</summary>
[Formerly("Presents")]
public sealed class InboxState
{
    public List<InboxGift> Waiting = [];

    /// <summary>The last number that a letter or a gift got.</summary>
    [Formerly("Last")]
    public ulong LastId;

    /// <summary>Whether the welcome letter was sent.</summary>
    public bool IsWelcomed;

    /// <summary>The season whose news were sent last.</summary>
    public uint Season;
}
