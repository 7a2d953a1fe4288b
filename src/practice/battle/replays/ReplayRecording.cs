using System.IO.Compression;
using System.Security.Cryptography;
using Zorth.Proto;
using Zorth.Rules.Motion;
using Zorth.Rules.Net;
using ShipPhysUpdate = Zorth.Rules.Motion.ShipPhysUpdate;

namespace Zorth.Practice;

/// <summary>Records a battle as somebody without a ship sees it: all messages that everybody gets, each with its frame.</summary>
public sealed class ReplayRecording : IMatchListener
{
    private const int Version = 1;

    /// <summary>Frames between two recorded positions of a ship.</summary>
    private const uint StatesEvery = 3;

    /// <summary>More messages than any battle has.</summary>
    private const int MostMessages = 1_000_000;

    /// <summary>Frames without a message after which a file counts as damaged: something is recorded all the time.</summary>
    private const uint LongestPause = 60 * Frames.PerSecond;

    private readonly List<Message> m_messages = [];
    private readonly Match? m_match;

    /// <summary>One message as it was sent.</summary>
    public readonly record struct Message(uint Frame, ushort Opcode, byte[] Body)
    {
        public bool IsPosition => Opcode == s_positionOpcode;
    }

    private static readonly ushort s_positionOpcode = MessageTypes.Opcodes[typeof(ShipPhysUpdate)];

    private ReplayRecording(byte[] map) => Map = map;

    /// <summary>Begins a recording of a match.</summary>
    public ReplayRecording(LoadMap map, Match match) : this(Serializer.ToBytes(map)) => m_match = match;

    /// <summary>The message that loads the map with its players.</summary>
    public byte[] Map { get; }

    public IReadOnlyList<Message> Messages => m_messages;

    /// <summary>Records these captains' ships and what they carry.</summary>
    public void AddShips(IReadOnlyList<Fighter> fighters)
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

    /// <summary>Records what a spectator who comes now has missed, beside the ships: buffs, who returns when, mines, and how the objectives stand.</summary>
    public void AddCurrentState()
    {
        foreach (var fighter in m_match!.Fighters)
        {
            foreach (var buff in fighter.Buffs)
                Add(buff.MakeMessage());
            if (m_match.MakeRespawnTime(fighter) is { } returns)
                Add(returns);
        }
        foreach (var mine in m_match.Shots.Where(shot => shot is { IsAnnounced: true, IsAtRest: true }))
            Add(mine.MakeMessage());
        foreach (var told in m_match.Objectives.SelectMany(objective => objective.MakeStateMessages()))
            Add(told);
    }

    /// <summary>Records a message. One for a single captain is left out, but for medals, which a spectator sees beside the captain.</summary>
    public void OnMessage(object message, Fighter? only, Fighter? except)
    {
        if (only != null && message is not AchievementProgress)
            return;
        foreach (var part in message is MessageBatch together ? together.Messages : [message])
            Add(part);
    }

    private void Add(object message) => m_messages.Add(new Message(m_match!.Frame, MessageTypes.Opcodes[message.GetType()], Serializer.ToBytes(message)));

    /// <summary>Records where the ships are, after each frame of the match.</summary>
    public void Step()
    {
        if (m_match is not { } match || match.Frame % StatesEvery != 0)
            return;
        Span<byte> body = stackalloc byte[ShipPhysUpdate.LongestLength];
        foreach (var fighter in match.Fighters)
        {
            if (fighter is { IsAfloat: true, Ship: { } ship })
                m_messages.Add(new Message(match.Frame, s_positionOpcode, body[..PhysUtil.Pack(ship.State, ship.Id, ship.Frame, false).encode(body)].ToArray()));
        }
    }

    /// <summary>Simulates and records what is left of the battle: only its last phase brings spectators to the results.</summary>
    public void RecordToEnd()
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
            writer.Write(m_messages.Count);
            foreach (var message in m_messages)
            {
                writer.Write(message.Frame);
                writer.Write(message.Opcode);
                writer.Write7BitEncodedInt(message.Body.Length);
                writer.Write(message.Body);
            }
        }
        // Older games read no further than to the last message.
        return [.. packed.ToArray(), .. s_seal, .. SHA256.HashData(packed.ToArray())];
    }

    /// <summary>Stands before the check value at the end, which older replays don't have.</summary>
    private static readonly byte[] s_seal = "seal"u8.ToArray();

    private static bool IsChecksumRight(ReadOnlySpan<byte> bytes)
    {
        var end = bytes.Length - s_seal.Length - SHA256.HashSizeInBytes;
        return end < 0 || !bytes[end..].StartsWith(s_seal) || SHA256.HashData(bytes[..end]).AsSpan().SequenceEqual(bytes[^SHA256.HashSizeInBytes..]);
    }

    /// <summary>Checks that the replay can be shown from the first message to the last.</summary>
    private bool IsValid()
    {
        Serializer.Parse<LoadMap>(Map);
        var frame = m_messages.Count > 0 ? m_messages[0].Frame : 0;
        foreach (var message in m_messages)
        {
            if (message.Frame < frame || message.Frame - frame > LongestPause)
                return false;
            frame = message.Frame;
            if (!message.IsPosition && Opcodes.TypeOf(message.Opcode) is { } type)
                Serializer.Parse(type, message.Body);
        }
        return true;
    }

    /// <summary>Reads a replay from a file's content; null if it is damaged, or from another version.</summary>
    public static ReplayRecording? Read(byte[] bytes)
    {
        if (!IsChecksumRight(bytes))
            return null;
        try
        {
            using var reader = new BinaryReader(new BrotliStream(new MemoryStream(bytes), CompressionMode.Decompress));
            if (reader.ReadInt32() != Version)
                return null;
            byte[] ReadBytes() => reader.ReadBytes(Math.Min(reader.Read7BitEncodedInt(), LargeMessage.Largest));
            var replay = new ReplayRecording(ReadBytes());
            for (var left = Math.Min(reader.ReadInt32(), MostMessages); left > 0; left--)
                replay.m_messages.Add(new Message(reader.ReadUInt32(), reader.ReadUInt16(), ReadBytes()));
            return replay.IsValid() ? replay : null;
        }
        catch (Exception e) when (e is IOException or InvalidDataException or InvalidOperationException or FormatException or ProtocolException)
        {
            return null;
        }
    }
}
