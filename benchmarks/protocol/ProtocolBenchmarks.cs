/*
 * Compares three protobuf serializers at writing and reading the same message. A subclass gives
 * the message in Make; Setup turns it into bytes with our serializer and has the other two read
 * their own objects from these. It then checks that all three write the same bytes, so that the
 * times compare equal work. The write benchmarks use the objects, and the read benchmarks parse
 * m_body.
 */
using System.Buffers;
using BenchmarkDotNet.Attributes;
using Google.Protobuf;
using Zorth.Proto;
using NetSerializer = ProtoBuf.Serializer;

namespace Zorth.Benchmarks;

/// <summary>Writes and reads what is sent often or is large, against the two usual libraries on the same bytes.</summary>
[GroupBenchmarksBy(BenchmarkDotNet.Configs.BenchmarkLogicalGroupRule.ByCategory)]
public abstract class ProtocolBenchmarks<TOurs, TGoogle, TNet>
    where TOurs : class
    where TGoogle : class, IMessage<TGoogle>, new()
    where TNet : class
{
    /// <summary>
    /// Has to hold the largest message: WriteGoogle cuts a span of the message's size from it,
    /// which throws if the buffer is shorter.
    /// </summary>
    private readonly byte[] m_buffer = new byte[1 << 17];
    /// <summary>
    /// Made large at the start, since growing during a benchmark would be measured too.
    /// </summary>
    private readonly ArrayBufferWriter<byte> m_netBuffer = new(1 << 17);
    private byte[] m_body = [];
    private TOurs m_ours = null!;
    private TGoogle m_google = null!;
    private TNet m_net = null!;
    private MessageParser<TGoogle> m_googleParser = null!;

    /// <summary>
    /// Called once, by Setup. A field that the TNet class doesn't know is lost when it reads the
    /// bytes, and Setup then throws.
    /// </summary>
    protected abstract TOurs Make();

    [GlobalSetup]
    public void Setup()
    {
        m_ours = Make();
        m_body = Serializer.ToBytes(m_ours);
        m_googleParser = new MessageParser<TGoogle>(() => new TGoogle());
        m_google = m_googleParser.ParseFrom(m_body);
        m_net = NetSerializer.Deserialize<TNet>(m_body.AsSpan());
        // Fills m_netBuffer, which the comparison below reads.
        var length = WriteNet();
        if (!m_body.AsSpan().SequenceEqual(m_google.ToByteArray()) || !m_body.AsSpan().SequenceEqual(m_netBuffer.WrittenSpan[..length]))
            throw new InvalidOperationException("The libraries write different bytes.");
    }

    /// <summary>
    /// The length is returned so that BenchmarkDotNet uses it and the work can't be optimized away.
    /// </summary>
    [Benchmark(Baseline = true), BenchmarkCategory("write")]
    public int Write() => Serializer.TryWrite(m_ours, m_buffer, out var length) ? length : throw new InvalidOperationException();

    [Benchmark, BenchmarkCategory("write")]
    public int WriteGoogle()
    {
        // The span must have exactly the message's size, so working that out belongs to the cost
        // of writing.
        var size = m_google.CalculateSize();
        m_google.WriteTo(m_buffer.AsSpan(0, size));
        return size;
    }

    [Benchmark, BenchmarkCategory("write")]
    public int WriteNet()
    {
        // Without this each call would append to the last one's bytes, and the buffer would grow.
        m_netBuffer.ResetWrittenCount();
        NetSerializer.Serialize(m_netBuffer, m_net);
        return m_netBuffer.WrittenCount;
    }

    [Benchmark(Baseline = true), BenchmarkCategory("read")]
    public object Read() => Serializer.Parse<TOurs>(m_body);

    [Benchmark, BenchmarkCategory("read")]
    public object ReadGoogle() => m_googleParser.ParseFrom(m_body.AsSpan());

    [Benchmark, BenchmarkCategory("read")]
    public object ReadNet() => NetSerializer.Deserialize<TNet>(m_body.AsSpan());
}

/// <summary>
/// The large case: 300 items with optional fields and short lists, computed from the index so that
/// each run measures the same bytes.
/// </summary>
public class ProtocolInventory : ProtocolBenchmarks<Proto.Inventory, Google.Inventory, Net.Inventory>
{
    protected override Proto.Inventory Make()
    {
        var inventory = new Proto.Inventory { slots = 350 };
        for (var i = 0u; i < 300; i++)
        {
            // The first 20 items go to contexts 0 to 4, four to each, and the rest get -1.
            var item = new Proto.Item { transient_id = 1000 + i, type = 100000 + i % 50, xp = i * 37, context = i < 20 ? (int)i / 4 : -1, index = (int)i };
            // Items have 0 to 3 perks in turn: item 7 gets 400007, 400008 and 400009.
            for (var perk = 0u; perk < i % 4; perk++)
                item.perks.Add(400000 + i + perk);
            // Other items leave it unset, so an absent field is measured as well.
            if (i % 5 == 0)
                item.stack_size = i;
            item.power_score = i * 3;
            inventory.items.Add(item);
        }
        return inventory;
    }
}

/// <summary>
/// The small case: a single update of mostly floats with two nested vectors. The turret's two
/// velocities stay unset.
/// </summary>
public class ProtocolShipUpdate : ProtocolBenchmarks<Proto.PhysUpdate, Google.PhysUpdate, Net.PhysUpdate>
{
    protected override Proto.PhysUpdate Make() => new()
    {
        object_id = 1207,
        position = new Proto.Vector3 { x = 120.5f, y = 0.7f, z = -310.25f },
        orientation = 1.2f,
        angular_velocity = 0.1f,
        timestamp = 18000,
        throttle = 1,
        velocity = new Proto.Vector3 { x = 5, z = 3.5f },
        turret_orientation = 0.4f,
        turret_pitch = 0.2f,
        input_latency = 3
    };
}

/// <summary>
/// The case with much text: 60 people, spread over three lists of one message type.
/// </summary>
public class ProtocolGuild : ProtocolBenchmarks<Proto.GroupInfo, Google.GroupInfo, Net.GroupInfo>
{
    protected override Proto.GroupInfo Make()
    {
        var guild = new Proto.GroupInfo
        {
            Group = 0x3000_0000_0000_1234,
            properties = new Data.Group.Properties { name = "The Tidewalkers", description = "Sailing every evening. Be kind, bring rum.", tag = "TIDE", flags = 3, minimum_infamy = 1200 },
            capacity = 50,
            rating = 48211,
            latest_message_sequence = 90211,
            total_invites = 4,
            total_join_requests = 6,
            rank = 117
        };
        // The first 50 become members, the next 4 invites and the last 6 join requests. These
        // bounds repeat the capacity and the two totals above, so change them together.
        for (var i = 0u; i < 60; i++)
        {
            // The names jump about, with 0, 919 and 838 for the first three. The country packs two
            // letters into one number, the first in the low byte.
            var member = new Proto.MemberInfo
            {
                id = 7_000_000 + i * 977,
                name = "Captain " + (i * 7919 % 1000),
                infamy = 900 + i * 41,
                country = 'S' | 'E' << 8,
                captain_level = 10 + i % 40,
                badge = i % 30
            };
            if (i < 50)
            {
                // One member gets 1, the next four get 2, and the other 45 get 0.
                member.flags = i == 0 ? 1 : i < 5 ? 2 : 0;
                guild.members.Add(member);
                continue;
            }
            member.timestamp = 1_700_000_000 + i;
            if (i < 54)
            {
                // The id and name of the first member made by this loop.
                member.invite_sender = 7_000_000;
                member.invite_sender_name = "Captain 0";
            }
            (i < 54 ? guild.invites : guild.join_requests).Add(member);
        }
        return guild;
    }
}
