using Zorth.Data;

namespace Zorth.Net;

/// <summary>How messages name a guild or a channel: its kind stands above its id.</summary>
public static class GroupAddress
{
    private const int IdBits = 48;

    public static ulong Of(Group.Type kind, ulong id) => (ulong)kind << IdBits | id;

    public static Group.Type Kind(ulong address) => (Group.Type)(address >> IdBits);

    public static ulong Id(ulong address) => address & (1UL << IdBits) - 1;
}
