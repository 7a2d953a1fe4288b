/*
 * Checks the addresses of groups, which pack a type and its parts into one 64-bit number and are
 * also written as text. The first test goes from text to number and back, the second builds
 * addresses from parts and takes them apart, and the third pins down which bad input throws and
 * which makes TryParse return false.
 */
using Zorth.Rules.Net;
using Kind = Zorth.Data.Group.Type;

namespace Zorth.Client.Tests;

public sealed class GroupAddressTests
{
    /// <summary>
    /// A private talk sets bit 62 and holds the larger uid above the smaller: 3 and 7 give (7
    /// &lt;&lt; 31) + 3. Other types stand from bit 48 on. A language has its number in bits 40 to
    /// 47, then three letters and two for the country, padded with spaces: "cmn#2" is 02, 63 6D 6E,
    /// 20 20.
    /// </summary>
    [Theory]
    [InlineData("Private:3:7", (1UL << 62) + (7UL << 31) + 3)]
    [InlineData("Guild:42", (3UL << 48) + 42)]
    [InlineData("Language:en-us", 0x000600656E207573)]
    [InlineData("Language:cmn#2", 0x00060263_6D6E2020)]
    [InlineData("League:5", 0x0007000000000005)]
    [InlineData("League:5#3", 0x0007000003000005)]
    [InlineData("SystemTag:ChannelSettings", 8UL << 48)]
    [InlineData("SystemTag:2:9", (8UL << 48) + (2UL << 32) + 9)]
    public void IsReadAndWritten(string text, ulong repr)
    {
        Assert.True(GroupAddress.TryParse(text, out var address));
        Assert.Equal(repr, address.Repr);
        Assert.Equal(text, GroupAddress.FromRepr(repr).ToString());
    }

    [Fact]
    public void PartsGoInAndComeOut()
    {
        var talk = GroupAddress.MakePrivate(7, 3);
        // The order of the two uids doesn't matter, so both sides of a talk reach the same
        // address.
        Assert.Equal(GroupAddress.MakePrivate(3, 7), talk);
        Assert.Equal((3u, 7u), talk.GetUserIdPair());
        Assert.Equal((Kind.Private, (7UL << 31) + 3), (talk.Type, talk.Id));
        Assert.Equal("en-us", GroupAddress.MakeLanguage("EN", "us", 0).GetLanguage());
        Assert.Equal("zh", GroupAddress.MakeLanguage("cmn", "", 2).GetShortLanguageCode());
        // For a group that is no user this gives null, where GetUserId throws.
        Assert.Null(new GroupAddress(Kind.Guild, 4).GetUserIdIfUser());
        Assert.True(new GroupAddress(Kind.Global, 4).CompareTo(new GroupAddress(Kind.Guild, 4)) > 0);
    }

    [Fact]
    public void WhatDoesNotFitIsRefused()
    {
        Assert.Contains("with self for uid 5", Assert.Throws<ArgumentException>(() => GroupAddress.MakePrivate(5, 5)).Message);
        // Two uids share the 62 bits below the mark, so each has to fit into 31.
        Assert.Equal("uid value out of range: 2147483648, 1", Assert.Throws<ArgumentException>(() => GroupAddress.MakePrivate(1u << 31, 1)).Message);
        Assert.Throws<ArgumentException>(() => new GroupAddress(Kind.Client, 1UL << 32));
        Assert.Throws<ArgumentException>(() => new GroupAddress(Kind.Guild, 1UL << 48));
        Assert.Throws<ArgumentException>(() => GroupAddress.FromRepr((1UL << 48) + (1UL << 32)));
        // A number over 255 doesn't fit its byte, and here TryParse throws; the malformed texts
        // below make it return false.
        Assert.Throws<ArgumentException>(() => GroupAddress.TryParse("Language:en#300", out _));
        Assert.Equal("Invalid user id (Guild:4)", Assert.Throws<InvalidOperationException>(() => new GroupAddress(Kind.Guild, 4).GetUserId()).Message);
        Assert.Throws<InvalidOperationException>(() => GroupAddress.MakePrivate(1, 2).GetLanguage());
        foreach (var text in new[] { "Foo:1", "9:1", "Guild:", "Private:3", "SystemTag:1" })
            Assert.False(GroupAddress.TryParse(text, out _), text);
    }
}
