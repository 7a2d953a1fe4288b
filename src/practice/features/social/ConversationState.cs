using Zorth.Proto;
using Zorth.Rules.Net;

namespace Zorth.Practice;

/// <summary>With whom the player talks, and up to which message the player has read; part of the account.</summary>
[Formerly("Talks")]
public sealed class ConversationState
{
    public Dictionary<uint, uint> Seen = [];
}
