using System.Text;
using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Net;
using Zorth.Rules.Tables;
using Group = Zorth.Data.Group;

namespace Zorth.Practice;

/// <summary>What was said in a channel, as it was sent; a part of <see cref="ChatState"/>.</summary>
public sealed class ChatLog
{
    /// <summary>The number of the last message; it rises for ever.</summary>
    public uint Last;

    public List<byte[]> Messages = [];

    /// <summary>Up to which of its spans the world's captains have talked.</summary>
    public int? Talked;
}
