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
    private readonly byte[] _buffer = new byte[1 << 17];
    private readonly ArrayBufferWriter<byte> _netBuffer = new(1 << 17);
    private byte[] _body = [];
    private TOurs _ours = null!;
    private TGoogle _google = null!;
    private TNet _net = null!;
    private MessageParser<TGoogle> _googleParser = null!;

    protected abstract TOurs Make();

    [GlobalSetup]
    public void Setup()
    {
        _ours = Make();
        _body = Serializer.ToBytes(_ours);
        _googleParser = new MessageParser<TGoogle>(() => new TGoogle());
        _google = _googleParser.ParseFrom(_body);
        _net = NetSerializer.Deserialize<TNet>(_body.AsSpan());
        var length = WriteNet();
        if (!_body.AsSpan().SequenceEqual(_google.ToByteArray()) || !_body.AsSpan().SequenceEqual(_netBuffer.WrittenSpan[..length]))
            throw new InvalidOperationException("The libraries write different bytes.");
    }

    [Benchmark(Baseline = true), BenchmarkCategory("write")]
    public int Write() => Serializer.TryWrite(_ours, _buffer, out var length) ? length : throw new InvalidOperationException();

    [Benchmark, BenchmarkCategory("write")]
    public int WriteGoogle()
    {
        var size = _google.CalculateSize();
        _google.WriteTo(_buffer.AsSpan(0, size));
        return size;
    }

    [Benchmark, BenchmarkCategory("write")]
    public int WriteNet()
    {
        _netBuffer.ResetWrittenCount();
        NetSerializer.Serialize(_netBuffer, _net);
        return _netBuffer.WrittenCount;
    }

    [Benchmark(Baseline = true), BenchmarkCategory("read")]
    public object Read() => Serializer.Parse<TOurs>(_body);

    [Benchmark, BenchmarkCategory("read")]
    public object ReadGoogle() => _googleParser.ParseFrom(_body.AsSpan());

    [Benchmark, BenchmarkCategory("read")]
    public object ReadNet() => NetSerializer.Deserialize<TNet>(_body.AsSpan());
}

public class ProtocolInventory : ProtocolBenchmarks<Proto.Inventory, Google.Inventory, Net.Inventory>
{
    protected override Proto.Inventory Make()
    {
        var inventory = new Proto.Inventory { slots = 350 };
        for (var i = 0u; i < 300; i++)
        {
            var item = new Proto.Item { transient_id = 1000 + i, type = 100000 + i % 50, xp = i * 37, context = i < 20 ? (int)i / 4 : -1, index = (int)i };
            for (var perk = 0u; perk < i % 4; perk++)
                item.perks.Add(400000 + i + perk);
            if (i % 5 == 0)
                item.stack_size = i;
            item.power_score = i * 3;
            inventory.items.Add(item);
        }
        return inventory;
    }
}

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
        for (var i = 0u; i < 60; i++)
        {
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
                member.flags = i == 0 ? 1 : i < 5 ? 2 : 0;
                guild.members.Add(member);
                continue;
            }
            member.timestamp = 1_700_000_000 + i;
            if (i < 54)
            {
                member.invite_sender = 7_000_000;
                member.invite_sender_name = "Captain 0";
            }
            (i < 54 ? guild.invites : guild.join_requests).Add(member);
        }
        return guild;
    }
}
