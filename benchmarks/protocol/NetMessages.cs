/*
 * Describes the measured messages to protobuf-net. ProtocolBenchmarks reads the bytes of
 * Zorth.Proto's serializer into these classes, writes them again and demands the same bytes. Field
 * numbers, number formats and required marks therefore have to match that serializer's output,
 * while a nullable property that is null isn't written at all.
 */
using ProtoBuf;

namespace Zorth.Benchmarks.Net;

// The measured messages as plain classes with attributes.

[ProtoContract]
public sealed class Inventory
{
    /// <summary>
    /// Needs no setter, as the reader adds to the list that is there.
    /// </summary>
    [ProtoMember(1)] public List<Item> items { get; } = [];
    /// <summary>
    /// Required means that it is written even at 0, which would otherwise be left out.
    /// </summary>
    [ProtoMember(2, IsRequired = true)] public uint slots { get; set; }
}

[ProtoContract]
public sealed class Item
{
    [ProtoMember(1)] public uint? transient_id { get; set; }
    [ProtoMember(2)] public uint? type { get; set; }
    [ProtoMember(3)] public uint? xp { get; set; }
    /// <summary>
    /// Unpacked, so three perks take three tags. Packed they would share one tag and a length, and
    /// the bytes would differ.
    /// </summary>
    [ProtoMember(4, IsPacked = false)] public List<uint> perks { get; } = [];
    /// <summary>
    /// ZigZag turns -1 into 1 and 1 into 2, so small negative numbers stay one byte long. A plain
    /// int of -1 takes ten, and most items in ProtocolInventory have that context.
    /// </summary>
    [ProtoMember(5, DataFormat = DataFormat.ZigZag)] public int? context { get; set; }
    [ProtoMember(6, DataFormat = DataFormat.ZigZag)] public int? index { get; set; }
    /// <summary>
    /// The number is part of the bytes, so the jump from 6 to 9 must stay.
    /// </summary>
    [ProtoMember(9)] public uint? stack_size { get; set; }
    [ProtoMember(10)] public uint? power_score { get; set; }
}

/// <summary>
/// With all parts required it takes 15 bytes, a tag and four bytes for each, even where a part is 0
/// like the y of the velocity in ProtocolShipUpdate.
/// </summary>
[ProtoContract]
public sealed class Vector3
{
    [ProtoMember(1, IsRequired = true)] public float x { get; set; }
    [ProtoMember(2, IsRequired = true)] public float y { get; set; }
    [ProtoMember(3, IsRequired = true)] public float z { get; set; }
}

[ProtoContract]
public sealed class PhysUpdate
{
    [ProtoMember(1, IsRequired = true)] public uint object_id { get; set; }
    /// <summary>
    /// A null position leaves out the whole nested message, not just its parts.
    /// </summary>
    [ProtoMember(2)] public Vector3? position { get; set; }
    [ProtoMember(4, IsRequired = true)] public float orientation { get; set; }
    [ProtoMember(5)] public float? angular_velocity { get; set; }
    [ProtoMember(6)] public uint? timestamp { get; set; }
    [ProtoMember(7)] public float? throttle { get; set; }
    [ProtoMember(8)] public Vector3? velocity { get; set; }
    [ProtoMember(9, IsRequired = true)] public float turret_orientation { get; set; }
    [ProtoMember(10)] public float? turret_angular_velocity { get; set; }
    [ProtoMember(11)] public uint? input_latency { get; set; }
    [ProtoMember(12, IsRequired = true)] public float turret_pitch { get; set; }
    [ProtoMember(13)] public float? turret_pitch_velocity { get; set; }
}

[ProtoContract]
public sealed class MemberInfo
{
    [ProtoMember(1, IsRequired = true)] public uint id { get; set; }
    [ProtoMember(2)] public string? name { get; set; }
    /// <summary>
    /// A plain int without ZigZag: fine for the small positive flags in ProtocolGuild, but a
    /// negative value would take ten bytes.
    /// </summary>
    [ProtoMember(3)] public int? flags { get; set; }
    [ProtoMember(4)] public uint? infamy { get; set; }
    [ProtoMember(5)] public uint? country { get; set; }
    [ProtoMember(6)] public uint? captain_level { get; set; }
    [ProtoMember(7)] public uint? badge { get; set; }
    [ProtoMember(8)] public uint? guild_id { get; set; }
    [ProtoMember(9)] public string? guild_name { get; set; }
    [ProtoMember(10)] public string? guild_tag { get; set; }
    [ProtoMember(11)] public long? timestamp { get; set; }
    [ProtoMember(12)] public uint? invite_sender { get; set; }
    [ProtoMember(13)] public string? invite_sender_name { get; set; }
    [ProtoMember(14)] public bool? is_blocked { get; set; }
}

[ProtoContract]
public sealed class Properties
{
    [ProtoMember(1)] public string? name { get; set; }
    [ProtoMember(2)] public string? description { get; set; }
    [ProtoMember(3)] public string? tag { get; set; }
    [ProtoMember(4)] public int? flags { get; set; }
    [ProtoMember(5)] public uint? minimum_infamy { get; set; }
}

[ProtoContract]
public sealed class GroupInfo
{
    /// <summary>
    /// Fixed size means eight bytes whatever the value; as a varint, the number in ProtocolGuild
    /// would need nine.
    /// </summary>
    [ProtoMember(1, IsRequired = true, DataFormat = DataFormat.FixedSize)] public ulong Group { get; set; }
    [ProtoMember(2)] public List<MemberInfo> members { get; } = [];
    [ProtoMember(3)] public Properties? properties { get; set; }
    [ProtoMember(4, IsRequired = true)] public uint capacity { get; set; }
    [ProtoMember(5, IsRequired = true)] public uint rating { get; set; }
    /// <summary>
    /// Invites, members and join requests hold the same class, so just the field number tells them
    /// apart in the bytes.
    /// </summary>
    [ProtoMember(6)] public List<MemberInfo> invites { get; } = [];
    [ProtoMember(7)] public List<MemberInfo> join_requests { get; } = [];
    [ProtoMember(8, IsRequired = true)] public uint latest_message_sequence { get; set; }
    /// <summary>
    /// Sent as a number of its own, not counted from the list above.
    /// </summary>
    [ProtoMember(9, IsRequired = true)] public uint total_invites { get; set; }
    [ProtoMember(10, IsRequired = true)] public uint total_join_requests { get; set; }
    [ProtoMember(11)] public uint? rank { get; set; }
}
