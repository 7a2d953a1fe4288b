using System.IO.Compression;
using System.Security.Cryptography;
using Zorth.Proto;
using Zorth.Rules.Motion;
using Zorth.Rules.Net;
using ShipPhysUpdate = Zorth.Rules.Motion.ShipPhysUpdate;

namespace Zorth.Practice;

/// <summary>A battle as somebody without a ship sees it: all that is told to everybody, each word with its frame.</summary>
public sealed class ReplayRecording : IMatchListener
{
    private const int Version = 1;

    /// <summary>Frames between two places of a ship.</summary>
    private const uint StatesEvery = 3;

    /// <summary>No battle is as long.</summary>
    private const int MostTakes = 1_000_000;

    /// <summary>Something is filmed all the time: what comes later than so many frames after the one before is damage.</summary>
    private const uint LongestPause = 60 * Frames.PerSecond;

    private readonly List<Take> m_takes = [];
    private readonly Match? m_match;

    /// <summary>One message, as it went out.</summary>
    public readonly record struct Take(uint Frame, ushort Opcode, byte[] Body)
    {
        public bool IsPlace => Opcode == s_place;
    }

    private static readonly ushort s_place = MessageTypes.Opcodes[typeof(ShipPhysUpdate)];

    private ReplayRecording(byte[] map) => Map = map;

    /// <summary>Begins to replay.</summary>
    public ReplayRecording(LoadMap map, Match match) : this(Serializer.ToBytes(map)) => m_match = match;

    /// <summary>The map with its players; a message.</summary>
    public byte[] Map { get; }

    public IReadOnlyList<Take> Takes => m_takes;

    /// <summary>Shows captains, their ships and what these carry.</summary>
    public void Introduce(IReadOnlyList<Fighter> fighters)
    {
        foreach (var fighter in fighters)
            Add(fighter.MakeStats());
        foreach (var fighter in fighters)
            Add(fighter.MakeBoat());
        foreach (var fighter in fighters)
        {
            foreach (var skill in fighter.Skills)
                Add(skill.MakeData(fighter.Id));
            Add(new SelectedWeapon { player_id = fighter.Id, index = fighter.Selected });
        }
    }

    /// <summary>What whoever comes now has missed, beside the ships: what lasts on them, who returns when, which mines lie there, and how the battle's aims stand.</summary>
    public void DescribeNow()
    {
        foreach (var fighter in m_match!.Fighters)
        {
            foreach (var buff in fighter.Buffs)
                Add(buff.MakeMessage());
            if (m_match.MakeRespawnTime(fighter) is { } returns)
                Add(returns);
        }
        foreach (var mine in m_match.Shots.Where(shot => shot is { IsTold: true, IsAtRest: true }))
            Add(mine.MakeMessage());
        foreach (var told in m_match.Objectives.SelectMany(objective => objective.Describe()))
            Add(told);
    }

    /// <summary>What the match tells; what is for one captain only stays with them, but for the medals, which a watcher sees beside them.</summary>
    public void Tell(object message, Fighter? only, Fighter? except)
    {
        if (only != null && message is not AchievementProgress)
            return;
        foreach (var part in message is MessageBatch together ? together.Messages : [message])
            Add(part);
    }

    private void Add(object message) => m_takes.Add(new Take(m_match!.Frame, MessageTypes.Opcodes[message.GetType()], Serializer.ToBytes(message)));

    /// <summary>A frame has passed: replays where the ships are.</summary>
    public void Step()
    {
        if (m_match is not { } match || match.Frame % StatesEvery != 0)
            return;
        Span<byte> body = stackalloc byte[ShipPhysUpdate.LongestLength];
        foreach (var fighter in match.Fighters)
        {
            if (fighter is { IsAfloat: true, Ship: { } ship })
                m_takes.Add(new Take(match.Frame, s_place, body[..PhysUtil.Pack(ship.State, ship.Id, ship.Frame, false).encode(body)].ToArray()));
        }
    }

    /// <summary>Films what is left of the battle: only its last phase brings who watches to the results.</summary>
    public void Finish()
    {
        while (m_match is { Phase: not (0 or Proto.ArenaState.State.POST_BATTLE) } match)
        {
            match.Step();
            Step();
        }
    }

    public byte[] ToBytes()
    {
        using var packed = new MemoryStream();
        using (var writer = new BinaryWriter(new BrotliStream(packed, CompressionLevel.Fastest)))
        {
            writer.Write(Version);
            writer.Write7BitEncodedInt(Map.Length);
            writer.Write(Map);
            writer.Write(m_takes.Count);
            foreach (var take in m_takes)
            {
                writer.Write(take.Frame);
                writer.Write(take.Opcode);
                writer.Write7BitEncodedInt(take.Body.Length);
                writer.Write(take.Body);
            }
        }
        // Older games read no further than to the last take.
        return [.. packed.ToArray(), .. s_seal, .. SHA256.HashData(packed.ToArray())];
    }

    /// <summary>Stands before the check value at the end, which older replays don't have.</summary>
    private static readonly byte[] s_seal = "seal"u8.ToArray();

    private static bool IsWhole(ReadOnlySpan<byte> bytes)
    {
        var end = bytes.Length - s_seal.Length - SHA256.HashSizeInBytes;
        return end < 0 || !bytes[end..].StartsWith(s_seal) || SHA256.HashData(bytes[..end]).AsSpan().SequenceEqual(bytes[^SHA256.HashSizeInBytes..]);
    }

    /// <summary>A replay that can be shown from the first take to the last.</summary>
    private bool IsSound()
    {
        Serializer.Parse<LoadMap>(Map);
        var frame = m_takes.Count > 0 ? m_takes[0].Frame : 0;
        foreach (var take in m_takes)
        {
            if (take.Frame < frame || take.Frame - frame > LongestPause)
                return false;
            frame = take.Frame;
            if (!take.IsPlace && Opcodes.TypeOf(take.Opcode) is { } type)
                Serializer.Parse(type, take.Body);
        }
        return true;
    }

    /// <summary>Null if it is damaged, or from another version.</summary>
    public static ReplayRecording? Read(byte[] bytes)
    {
        if (!IsWhole(bytes))
            return null;
        try
        {
            using var reader = new BinaryReader(new BrotliStream(new MemoryStream(bytes), CompressionMode.Decompress));
            if (reader.ReadInt32() != Version)
                return null;
            byte[] ReadBytes() => reader.ReadBytes(Math.Min(reader.Read7BitEncodedInt(), LargeMessage.Largest));
            var replay = new ReplayRecording(ReadBytes());
            for (var left = Math.Min(reader.ReadInt32(), MostTakes); left > 0; left--)
                replay.m_takes.Add(new Take(reader.ReadUInt32(), reader.ReadUInt16(), ReadBytes()));
            return replay.IsSound() ? replay : null;
        }
        catch (Exception e) when (e is IOException or InvalidDataException or InvalidOperationException or FormatException or ProtocolException)
        {
            return null;
        }
    }
}
