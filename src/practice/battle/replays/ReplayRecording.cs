using System.IO.Compression;
using System.Security.Cryptography;
using Zorth.Proto;
using Zorth.Rules.Motion;
using Zorth.Rules.Net;
using ShipPhysUpdate = Zorth.Rules.Motion.ShipPhysUpdate;

namespace Zorth.Practice;

/// <summary>A recorded battle, as a spectator sees it: all messages that go to everybody, each with its frame. Records a running match, or is read from a file.</summary>
public sealed class ReplayRecording : IMatchListener
{
    /// <summary>Version of the file format.</summary>
    private const int Version = 1;

    /// <summary>Frames between two recorded positions of a ship.</summary>
    private const uint FramesPerPosition = 3;

    /// <summary>Most messages that are read from a file; no battle has as many.</summary>
    private const int MaxMessages = 1_000_000;

    /// <summary>Most frames between two messages: a file with a longer gap is damaged, since positions are recorded all the time.</summary>
    private const uint MaxGap = 60 * Frames.PerSecond;

    private readonly List<Message> m_messages = [];

    /// <summary>The match that is recorded; null for a replay from a file.</summary>
    private readonly Match? m_match;

    /// <summary>A message as it was sent, and the frame in which it was.</summary>
    public readonly record struct Message(uint Frame, ushort Opcode, byte[] Body)
    {
        public bool IsPosition => Opcode == s_positionOpcode;
    }

    private static readonly ushort s_positionOpcode = MessageTypes.Opcodes[typeof(ShipPhysUpdate)];

    private ReplayRecording(byte[] map) => Map = map;

    /// <summary>Begins a recording of a match.</summary>
    public ReplayRecording(LoadMap map, Match match) : this(Serializer.ToBytes(map)) => m_match = match;

    /// <summary>The serialized <see cref="LoadMap"/> message, with the map and its players.</summary>
    public byte[] Map { get; }

    public IReadOnlyList<Message> Messages => m_messages;

    /// <summary>Records the ships, skills and selected weapons of these captains.</summary>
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
            Add(new SelectedWeapon { player_id = fighter.Id, index = fighter.SelectedIndex });
        }
    }

    /// <summary>Records the present state for a replay that begins during the battle: buffs, respawn times, mines and objectives. Ships are recorded by <see cref="AddShips"/>.</summary>
    public void AddCurrentState()
    {
        foreach (var fighter in m_match!.Fighters)
        {
            foreach (var buff in fighter.Buffs)
                Add(buff.MakeMessage());
            if (m_match.MakeRespawnTime(fighter) is { } respawnTime)
                Add(respawnTime);
        }
        foreach (var mine in m_match.Shots.Where(shot => shot is { IsAnnounced: true, IsAtRest: true }))
            Add(mine.MakeMessage());
        foreach (var message in m_match.Objectives.SelectMany(objective => objective.MakeStateMessages()))
            Add(message);
    }

    /// <summary>Records a message. Those for a single captain are left out, except medals, which spectators see too.</summary>
    public void OnMessage(object message, Fighter? only, Fighter? except)
    {
        if (only != null && message is not AchievementProgress)
            return;
        foreach (var part in message is MessageBatch batch ? batch.Messages : [message])
            Add(part);
    }

    private void Add(object message) => m_messages.Add(new Message(m_match!.Frame, MessageTypes.Opcodes[message.GetType()], Serializer.ToBytes(message)));

    /// <summary>Records the ships' positions if they are due. Called after each frame of the match.</summary>
    public void Step()
    {
        if (m_match is not { } match || match.Frame % FramesPerPosition != 0)
            return;
        Span<byte> body = stackalloc byte[ShipPhysUpdate.LongestLength];
        foreach (var fighter in match.Fighters)
        {
            if (fighter is { IsAfloat: true, Ship: { } ship })
                m_messages.Add(new Message(match.Frame, s_positionOpcode, body[..PhysUtil.Pack(ship.State, ship.Id, ship.Frame, false).encode(body)].ToArray()));
        }
    }

    /// <summary>Simulates and records the rest of the battle, up to the phase in which spectators see the results.</summary>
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
        // The checksum comes last, since older versions of the game stop reading after the messages.
        return [.. packed.ToArray(), .. s_checksumMarker, .. SHA256.HashData(packed.ToArray())];
    }

    /// <summary>Marks that a checksum follows. Replays of older versions have none.</summary>
    private static readonly byte[] s_checksumMarker = "seal"u8.ToArray();

    /// <summary>Returns false if the checksum at the end is wrong; true if there is none.</summary>
    private static bool IsChecksumRight(ReadOnlySpan<byte> bytes)
    {
        var end = bytes.Length - s_checksumMarker.Length - SHA256.HashSizeInBytes;
        return end < 0 || !bytes[end..].StartsWith(s_checksumMarker) || SHA256.HashData(bytes[..end]).AsSpan().SequenceEqual(bytes[^SHA256.HashSizeInBytes..]);
    }

    /// <summary>Whether all messages can be parsed, and come in order and without a gap.</summary>
    private bool IsValid()
    {
        Serializer.Parse<LoadMap>(Map);
        var previous = m_messages.Count > 0 ? m_messages[0].Frame : 0;
        foreach (var message in m_messages)
        {
            if (message.Frame < previous || message.Frame - previous > MaxGap)
                return false;
            previous = message.Frame;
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
            for (var remaining = Math.Min(reader.ReadInt32(), MaxMessages); remaining > 0; remaining--)
                replay.m_messages.Add(new Message(reader.ReadUInt32(), reader.ReadUInt16(), ReadBytes()));
            return replay.IsValid() ? replay : null;
        }
        catch (Exception e) when (e is IOException or InvalidDataException or InvalidOperationException or FormatException or ProtocolException)
        {
            return null;
        }
    }
}
