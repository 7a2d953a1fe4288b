/*
 * Replays short scripts of events against the table that matches shots with the server's
 * projectiles, and checks which pairs are reported and in what order. Shots and projectiles under
 * the same number pair first to first, whichever kind arrives first; an own shot joins in once its
 * client number has been tied to the server's.
 */
using Zorth.Rules.Shots;

namespace Zorth.Client.Tests;

public class PairingTests
{
    /// <summary>"own 5 a": an own shot under the client's number 5; "number 5 9"; "shot 9 a"; "id 9 1": the server's projectile 1.</summary>
    [Theory]
    [InlineData("own 5 a;own 5 b;own 5 c;number 5 9;id 9 1;id 9 2;id 9 3", "a1 b2 c3")]
    [InlineData("id 9 1;id 9 2;shot 9 a;shot 9 b", "a1 b2")]
    [InlineData("id 9 1;own 5 a;own 5 b;number 5 9;id 9 2", "a1 b2")]
    [InlineData("shot 9 a;id 9 1;id 9 2;shot 8 x;shot 9 b", "a1 b2")]
    [InlineData("own 5 a;id 9 1;number 6 9", "")]
    [InlineData("id! 9 1;shot 9 a;id! 9 2", "a2")]
    public void TheFirstOfBothKindsBelongTogether(string events, string paired)
    {
        var pairs = new ProjectilePairs<string>();
        var found = new List<string>();
        pairs.Paired += (shot, timestamp) => found.Add(shot + timestamp);
        foreach (var words in events.Split(';').Select(e => e.Split(' ')))
        {
            var number = uint.Parse(words[1]);
            switch (words[0])
            {
                case "own": pairs.AddOwn(number, words[2]); break;
                case "shot": pairs.Add(number, words[2]); break;
                case "number": pairs.SetSequence(number, uint.Parse(words[2])); break;
                // With "id!" the last argument is false: such a projectile takes a waiting shot
                // but doesn't wait for one itself, so in the last script shot a gets 2 and not 1.
                default: pairs.AddServer(number, uint.Parse(words[2]), uint.Parse(words[2]), words[0] == "id"); break;
            }
        }
        Assert.Equal(paired, string.Join(' ', found));
        // A pair is read back by position, so scripts need shots of one letter.
        foreach (var pair in found)
            Assert.Equal(pair[..1], pairs.Remove(uint.Parse(pair[1..])));
    }
}
