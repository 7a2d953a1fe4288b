/*
 * Checks how lines of name=address become a dictionary, and in which order its names are listed.
 */
using Zorth.Client.DevTools;

namespace Zorth.Client.Tests;

public sealed class EnvListerTests
{
    [Fact]
    public void TheListIsReadAsItComes()
    {
        // The later "live" wins, the "=" inside foo's address stays in its value, and the line
        // without "=" is skipped, as is the empty one.
        var found = EnvLister.Parse("live=https://a.example\r\nfoo=https://b.example/?x=1\n\nno address\nlive=https://c.example\r\nci=https://d.example\ndev=https://e.example\nint=https://f.example");
        Assert.Equal("https://c.example", found["live"]);
        Assert.Equal("https://b.example/?x=1", found["foo"]);
        Assert.Equal(["dev", "int", "live", "foo", "ci"], found.Keys.Order(Comparer<string>.Create(EnvLister.CompareEnv)));
    }
}
