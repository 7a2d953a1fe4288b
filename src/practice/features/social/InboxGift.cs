using Zorth.Data;

namespace Zorth.Practice;

/// <summary>An unclaimed gift in the player's inbox; a part of <see cref="InboxState"/>.</summary>
public sealed class InboxGift
{
    public ulong Id;

    /// <summary>The number of the letter that it came with.</summary>
    public ulong Letter;

    /// <summary>The kind of resource, if the gift isn't an item.</summary>
    public ResourceType.Type Type;
    public uint Amount;

    /// <summary>The item's number; 0 if the gift is a resource.</summary>
    public uint Item;
}
