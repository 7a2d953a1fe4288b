/*
 * Checks how a channel finds the epoch of a sequence number that starts over after 21 bits, and
 * that the fields packed into one word don't spill into each other.
 */
using Zorth.Client.Net;
using Zorth.Rules.Net;

namespace Zorth.Client.Tests;

public class EpochTests
{
    [Theory]
    [InlineData(2_097_100, 3, 5, 4u)]
    [InlineData(5, 4, 2_097_100, 3u)]
    [InlineData(100, 0, 101, 0u)]
    [InlineData(100, 2, 99, 2u)]
    [InlineData(100, 0, 20_000, null)]
    [InlineData(20_000, 0, 100, null)]
    public void NumberFindsItsEpoch(uint low, uint epoch, uint number, uint? expected)
    {
        // Numbers wrap at 2,097,152. With the low end at 2,097,100 in epoch 3, number 5 lies 57
        // further on, past the wrap, so its epoch is 4. The second row goes 57 back, into epoch 3.
        // A gap of 19,900 is too wide and gives no epoch.
        var channel = new Channel(Proto.Channel.Semantic.Physics, new RTC(false, TimeProvider.System));
        var isFound = channel.GetEpoch(new State { LowSequence = low, Epoch = epoch }, new Sequence(2, number, 7), out var found);
        Assert.Equal(expected, isFound ? found : null);
    }

    [Fact]
    public void WordKeepsItsPartsApart()
    {
        // Number fills the low 21 bits, Id starts at bit 21 and AckCounter at bit 24. A setter has
        // to clear the old bits first, or 5 would vanish in 0x1FFFFF.
        var word = new Sequence(3, 0x1FFFFF, 255) { Number = 5 };
        Assert.Equal((3, 5u, 255u), (word.Id, word.Number, word.AckCounter));
        word.AckCounter = 1;
        word.Id = 4;
        Assert.Equal(5u | 4u << 21 | 1u << 24, word.WireData);
    }
}
