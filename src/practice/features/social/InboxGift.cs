using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Net;
using Zorth.Rules.Tables;
using Group = Zorth.Data.Group;

namespace Zorth.Practice;

/// <summary>A present in the player's post; a part of <see cref="InboxState"/>.</summary>
public sealed class InboxGift
{
    public ulong Id;

    /// <summary>The letter that it lies in.</summary>
    public ulong Letter;

    /// <summary>A resource, if it isn't a thing.</summary>
    public ResourceType.Type Type;
    public uint Amount;

    /// <summary>The number of a thing; 0 for a resource.</summary>
    public uint Item;
}
