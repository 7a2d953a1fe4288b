using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Net;
using Zorth.Rules.Tables;
using Group = Zorth.Data.Group;

namespace Zorth.Practice;

/// <summary>What waits in the post, and what was written already; part of the account.</summary>
[Formerly("Presents")]
public sealed class InboxState
{
    public List<InboxGift> Waiting = [];
    public ulong Last;
    public bool IsWelcomed;
    public uint Season;
}
