/*
 * Fixes how the serializer behaves at its edges: broken bodies, repeated fields, values without a
 * wire form, buffers that are too small, streams and access by key. Bodies are written as hex, so
 * each case shows its exact bytes. Most cases go through the static methods, while streams and
 * keys need an instance. The last test reads and writes by key through the two small helpers at
 * the end.
 */
namespace Zorth.Proto.Tests;

public class SerializerTests
{
    private static byte[] Hex(string text) => Convert.FromHexString(text.Replace(" ", "", StringComparison.Ordinal));

    /// <summary>
    /// 0A is field 1 with a length: "0A 05 61" promises five bytes and has one. The two long
    /// lengths must end in the same error and not overflow. 13 and 14 open and close group 2, 1B
    /// and 1C group 3, so "13 1B 14 1C" closes the outer group first. "FA 01 02 01 04" packs the
    /// values 1 and 4 into field 31. In "0A 01 08 01" the inner record is one byte long and may not
    /// take its number from the byte behind it.
    /// </summary>
    [Theory]
    [InlineData(typeof(Hello), "0A 05 61", "The body is cut short")]
    [InlineData(typeof(Hello), "0A", "The body is cut short")]
    [InlineData(typeof(Hello), "0A FF FF FF FF 0F", "The body is cut short")]
    [InlineData(typeof(Hello), "0A FF FF FF FF FF FF FF FF FF 01", "The body is cut short")]
    [InlineData(typeof(Hello), "08 01", "Field 1 can't be read from wire type 0")]
    [InlineData(typeof(Hello), "00 01", "A field has the number 0")]
    [InlineData(typeof(Hello), "14", "Wire type 4 is unknown, out of place or nested too deep")]
    [InlineData(typeof(Hello), "17", "Wire type 7 is unknown, out of place or nested too deep")]
    [InlineData(typeof(Hello), "13 1B 14 1C", "Wire type 4 is unknown, out of place or nested too deep")]
    [InlineData(typeof(Hello), "13 08 01", "The body is cut short")]
    [InlineData(typeof(ArenaState), "08 FF FF FF FF FF FF FF FF FF 02", "A number is too long")]
    [InlineData(typeof(ArenaState), "10 FF FF FF FF 1F", "A number is out of range")]
    [InlineData(typeof(ArenaState), "FF FF FF FF FF 01", "A field number is out of range")]
    [InlineData(typeof(Vector3), "0D 00 00 80", "The body is cut short")]
    [InlineData(typeof(DebugSetShipCollision), "08 02", "Unexpected boolean value")]
    [InlineData(typeof(AppFocus), "08 03", "No Zorth.Proto.AppFocus+State enum is mapped to the wire-value 3")]
    [InlineData(typeof(Data.ArenaRules), "FA 01 02 01 04", "No Zorth.Data.ArenaRules+Tiebreaker enum is mapped to the wire-value 4")]
    [InlineData(typeof(AddInventory), "0A 02 08", "The body is cut short")]
    [InlineData(typeof(AddInventory), "0A 01 08 01", "The body is cut short")]
    public void MalformedBodiesAreRefused(Type type, string body, string error) =>
        Assert.Equal(error, Assert.Throws<ProtocolException>(() => Serializer.Parse(type, Hex(body))).Message);

    [Fact]
    public void NestingOfUnknownGroupsIsLimited()
    {
        // Opens group 2 as often as asked and then closes each. 50 levels are passed over as an
        // unknown field. A reader that makes a call for each level could run out of stack at
        // 100,000, which ends the whole process in .NET, so an exception has to come first.
        byte[] Groups(int depth) => [.. Enumerable.Repeat((byte)0x13, depth), .. Enumerable.Repeat((byte)0x14, depth)];
        Assert.False(Serializer.Parse<Hello>(Groups(50)).localeSpecified);
        Assert.Throws<ProtocolException>(() => Serializer.Parse<Hello>(Groups(100_000)));
    }

    [Fact]
    public void FieldsThatComeAgain()
    {
        // Numbers are replaced, bytes joined, lists grow, records merge, unknown fields pass.
        Assert.Equal(7u, Serializer.Parse<DebugStallPersist>(Hex("08 05 08 07")).msec);
        Assert.Equal(Hex("AA BB"), Serializer.Parse<DebugGarbage>(Hex("0A 01 AA 0A 01 BB")).Data);
        // 20 01 is a single number and 22 02 02 03 a packed pair of the same field. Both forms may
        // be mixed, even with another field between them, and the order stays.
        Assert.Equal([1u, 2, 3, 4], Serializer.Parse<Item>(Hex("20 01 22 02 02 03 08 09 20 04")).perks);
        // The second record holds only user_id 9, which replaces the 5, while 6 and 7 stay from
        // the first. BA 06 01 00 between them is the unknown field 103.
        var ban = Serializer.Parse<AddGameBan>(Hex("0A 06 08 05 10 06 20 07  BA 06 01 00  0A 02 08 09")).ban;
        Assert.Equal((9u, 6ul, 7u), (ban.user_id, ban.end_timestamp, ban.banner));
    }

    [Fact]
    public void ManySmallPiecesDontTakeForever()
    {
        // Joining by a new copy for each piece would move about 5 billion bytes for these 300,000.
        // Such a body is refused, but a hundred pieces are still joined.
        var pieces = Enumerable.Repeat(Hex("0A 01 AA"), 100_000).SelectMany(b => b).ToArray();
        Assert.Throws<ProtocolException>(() => Serializer.Parse<DebugGarbage>(pieces));
        Assert.Equal(100, Serializer.Parse<DebugGarbage>(pieces.AsSpan(0, 300)).Data.Length);
    }

    [Fact]
    public void WhatHasNoFormIsNotWritten()
    {
        // The state of a new AppFocus is 0, which no member has, so the message can't be written
        // before it is set.
        Assert.Equal(
            "No wire-value is mapped to the enum Zorth.Proto.AppFocus+State.0 at position 1",
            Assert.Throws<ProtocolException>(() => Serializer.ToBytes(new AppFocus())).Message);
        Assert.Throws<InvalidOperationException>(() => Serializer.ToBytes("text"));
        // Only the exact type counts: a class derived from a known message is refused.
        Assert.Throws<InvalidOperationException>(() => Serializer.ToBytes(new DerivedHello()));
        var trigger = new Scenario.ClientScenarioTrigger { trigger_id = Scenario.ConditionType.Type.AND, string_params = { null! } };
        // A null in a list is never skipped. Which exception comes depends on whether the list
        // holds texts or messages.
        Assert.Throws<ArgumentNullException>(() => Serializer.ToBytes(trigger));
        Assert.Throws<NullReferenceException>(() => Serializer.ToBytes(new AddInventory { items = { null! } }));
    }

    [Fact]
    public void BodiesThatDontFitAreNotWritten()
    {
        var buffer = new byte[4];
        Assert.False(Serializer.TryWrite(new Hello { locale = "en-GB" }, buffer, out var length));
        // The length is what the body needs, 2 bytes for tag and size and 5 for the text, even
        // though nothing was written. A caller can use it to get a larger buffer.
        Assert.Equal(7, length);
        Assert.Equal(new byte[4], buffer);
        // A body that fills the buffer to the last byte still fits.
        Assert.True(Serializer.TryWrite(new Hello { locale = "en" }, buffer, out length));
        Assert.Equal(4, length);
        Assert.Equal(Hex("0A 02 65 6E"), buffer);
    }

    [Fact]
    public void StreamsHoldExactlyOneBody()
    {
        var serializer = new Serializer();
        using var stream = new MemoryStream();
        // The byte in front shows that writing begins at the stream's position and puts no length
        // before the body. The reader must therefore be told the length.
        stream.WriteByte(9);
        serializer.Serialize(stream, new Hello { locale = "en" });
        Assert.Equal(Hex("09 0A 02 65 6E"), stream.ToArray());
        stream.Position = 1;
        var existing = new Hello();
        // A given object is filled and returned, and no new one is made.
        Assert.Same(existing, serializer.Deserialize(stream, existing, typeof(Hello), 4));
        Assert.Equal("en", existing.locale);
        stream.Position = 1;
        // Only four bytes are left, so a length of 5 is an error and not a shorter body.
        Assert.Throws<ProtocolException>(() => serializer.Deserialize(stream, null, typeof(Hello), 5));
        Assert.Throws<ArgumentNullException>(() => serializer.Serialize(stream, null!));
        // An empty body gives 0 for an enumeration, even though there is nothing to read.
        Assert.Equal((RayStatus)0, serializer.Deserialize(new MemoryStream(), null, typeof(RayStatus), 0));
        Assert.Equal(RayStatus.RayError, Serializer.Parse(typeof(RayStatus), Hex("08 01 10 07 08 03")));
    }

    [Fact]
    public void KeysLeadToOneTypeEach()
    {
        var serializer = new Serializer();
        // Keys just outside the range and far from it are no error: nothing is written, and null
        // is read.
        foreach (var key in new[] { -1, -128, -129, Serializer.TypeCount, Serializer.TypeCount + 60, int.MinValue, int.MaxValue })
        {
            Assert.Empty(Write(serializer, key, new Hello()));
            Assert.Null(Read(serializer, key, null, "08 01"));
        }
        // An empty message writes nothing either, just like an unknown key. The exceptions below
        // show that this key is really looked at.
        Assert.Empty(Write(serializer, KeyOf<Data.Achievement>(), new Data.Achievement()));
        Assert.Throws<NullReferenceException>(() => Write(serializer, KeyOf<Data.Achievement>(), null));
        Assert.Throws<InvalidCastException>(() => Write(serializer, KeyOf<Data.Achievement>(), new Data.ArenaRules()));
        // The given object is checked against the key even when the body is empty.
        Assert.Throws<InvalidCastException>(() => Read(serializer, KeyOf<Hello>(), new Vector3(), ""));
        for (var key = 0; key < Serializer.TypeCount; key++)
        {
            // Enumerations are left out, because by key they are read from a bare number and an
            // empty body has none.
            if (!Serializer.TypeOf(key).IsEnum)
                Assert.IsType(Serializer.TypeOf(key), Read(serializer, key, null, ""));
        }

        // Enumerations alone: any boxed 32-bit value passes, and what is read doesn't depend on it.
        var (group, location) = (KeyOf<Data.Achievement.Group>(), KeyOf<Data.ArenaRules.Reward.DisplayLocation>());
        // Writing puts the tag 08 in front of the number, but reading by key begins behind the
        // tag, so the bodies below are just "05" and "07".
        Assert.Equal(Hex("08 01"), Write(serializer, group, Data.Achievement.Group.CAPTAIN));
        Assert.Equal(Hex("08 01"), Write(serializer, location, Data.Achievement.Group.CAPTAIN));
        Assert.Equal(Hex("08 01"), Write(serializer, group, 1));
        // The box must hold 32 bits: an int passes like an enumeration, a long doesn't.
        Assert.Throws<InvalidCastException>(() => Write(serializer, group, 1L));
        Assert.Throws<NullReferenceException>(() => Write(serializer, group, null));
        // The other enumeration's member passes the cast, but its number has no member in this one
        // and is refused.
        Assert.Throws<ProtocolException>(() => Write(serializer, location, Data.Achievement.Group.WEAPON));
        Assert.Equal(Data.Achievement.Group.RECORD, Read(serializer, group, Data.Achievement.Group.CAPTAIN, "05"));
        // The old value isn't used for the result, yet it must be of a fitting type.
        Assert.Throws<InvalidCastException>(() => Read(serializer, group, "text", "05"));
        Assert.Throws<ProtocolException>(() => Read(serializer, group, null, "07"));

        // Keys are looked up and not written out, since they move when types are added.
        int KeyOf<T>() => serializer.GetKeyImpl(typeof(T));
    }

    private static byte[] Write(Serializer serializer, int key, object? value)
    {
        // 16 bytes are enough for what is written here. Written gives only the part that was
        // filled.
        var writer = new WireWriter(new byte[16]);
        serializer.Serialize(key, value, ref writer);
        return writer.Written.ToArray();
    }

    private static object? Read(Serializer serializer, int key, object? value, string body)
    {
        var reader = new WireReader(Hex(body));
        return serializer.Deserialize(key, value, ref reader);
    }

    /// <summary>
    /// Adds nothing to its base, so only its type can be the reason for the refusal.
    /// </summary>
    private sealed class DerivedHello : Hello;
}
