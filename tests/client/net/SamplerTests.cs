/*
 * Checks the numbers that a connection's timing rests on: the rate over closed windows, the
 * smoothed round trip with its timeout, and the wait before a resend.
 */
using Zorth.Rules.Net;

namespace Zorth.Client.Tests;

public class SamplerTests
{
    [Fact]
    public void RateIsThatOfClosedWindows()
    {
        var sampler = new StatSampler(1_000_000, 1_000_000, 5, 0);
        for (var t = 100_000; t <= 1_000_000; t += 100_000)
            sampler.Push(100, t);
        // The push at exactly 1,000,000 doesn't close the first window yet, so there is no mean.
        Assert.Equal(0, sampler.Mean);
        for (var t = 1_100_000; t <= 11_000_000; t += 100_000)
            sampler.Push(100, t);
        Assert.Equal(1100, sampler.Mean, 0.1f);
        Assert.Equal(1100, sampler.Latest, 0.1f);
    }

    [Fact]
    public void RoundTripEstimateFollowsSamples()
    {
        var rtt = new RTT(new BootTime(TimeProvider.System));
        Assert.Equal(8_000_000, rtt.Timeout);
        rtt.Update(80_000);
        // An eighth of the sample counts: 80,000 / 8. The timeout adds four times a deviation that
        // fits 2,000,000 moved a quarter of the way to 80,000.
        Assert.Equal(10_000, rtt.Roundtrip);
        Assert.Equal(10_000 + 4 * 1_520_000, rtt.Timeout);
    }

    /// <summary>
    /// Each resend multiplies the wait by four, 100,000 to 400,000 to 1,600,000, between a floor of
    /// 50,000 and a ceiling of 3,000,000. With 200 resends the power must not overflow.
    /// </summary>
    [Theory]
    [InlineData(20_000, 0, 50_000)]
    [InlineData(100_000, 1, 400_000)]
    [InlineData(100_000, 2, 1_600_000)]
    [InlineData(1_000_000, 200, 3_000_000)]
    public void ResendsFallBackFourfold(long rto, int resends, long expected) => Assert.Equal(expected, Channel.Backoff(rto, resends));
}
