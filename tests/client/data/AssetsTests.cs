/*
 * Checks the cache of downloaded data: what Assets fetches, which copies it accepts, when it asks
 * again and what a failure leaves behind. Each test case works in a temporary folder of its own,
 * which Dispose deletes. Download tests start a FileServer whose handler returns a status and a
 * body; Record and Ok build such bodies, and Run steps the update to its end. A copy is stored
 * under the SHA-1 of its contents, and assets_index.txt links names to these hashes. Opening a
 * second Assets on the same folder shows what really reached the disk.
 */
using System.Collections;
using System.Security.Cryptography;
using System.Text;
using Zorth.Client.Platform;
using Zorth.Engine;

namespace Zorth.Client.Tests;

public sealed class AssetsTests : IDisposable
{
    private readonly string m_folder = Directory.CreateTempSubdirectory("gullwake-data").FullName;

    public void Dispose() => Directory.Delete(m_folder, true);

    /// <summary>
    /// The hex digits must be lower case, since the cache refuses an index line with the same hash
    /// in capitals.
    /// </summary>
    private static string Hash(string text) => Convert.ToHexStringLower(SHA1.HashData(Encoding.UTF8.GetBytes(text)));

    /// <summary>
    /// One file in an answer that holds several: its length in four bytes, then its contents. The
    /// length counts bytes, not characters: "zwei – ü" has 8 characters and 11 bytes.
    /// </summary>
    private static byte[] Record(string text) => [.. BitConverter.GetBytes(Encoding.UTF8.GetByteCount(text)), .. Encoding.UTF8.GetBytes(text)];

    /// <summary>Steps a routine as the login does: whatever it yields counts as a frame.</summary>
    private static void Run(IEnumerator routine)
    {
        while (routine.MoveNext())
        {
            // Only null may be yielded, because this loop couldn't wait for anything else.
            Assert.Null(routine.Current);
            // Gives the download time to get on between two steps.
            Thread.Sleep(1);
        }
    }

    private static (int, byte[]) Ok(params byte[][] records) => (200, [.. records.SelectMany(record => record)]);

    [Fact]
    public void AnUpdateFetchesWhatIsMissingAndDropsWhatIsGone()
    {
        using var server = new FileServer(_ => Ok(Record("one"), Record("zwei – ü")));
        AssetEntry[] list = [new("first", Hash("one"), server.Address + "/f/1"), new("second", Hash("zwei – ü"), server.Address + "/f/2")];
        var assets = new Assets(m_folder);
        Run(assets.UpdateAndDownloadAll(list, null));
        // Both files come through one request: the addresses share "/f", and their last parts are
        // strung together.
        Assert.Equal(["/f/1/2"], server.Requests);
        Assert.Equal("zwei – ü", assets.GetData("second", false, false));

        // A fresh instance knows only what the first one wrote to disk, so this proves that the
        // index was saved.
        var opened = new Assets(m_folder);
        Assert.Equal(["first", "second"], opened.GetIndex().Keys);
        Run(opened.UpdateAndDownloadAll([list[1]], null));
        // The count stays at one, because the second file is still valid in the cache and isn't
        // fetched again.
        Assert.Single(server.Requests);
        Assert.False(File.Exists(opened.Path(list[0].Hash)));
        Assert.Null(opened.GetData("first", false, false));
    }

    [Fact]
    public void WhatTheDiskRefusesServesThisSession()
    {
        // A request for a single file is answered with the bare contents, without the length in
        // front that Record adds.
        using var server = new FileServer(_ => Ok("one"u8.ToArray()));
        // A file where the folder should be refuses it, as a full disk does.
        var folder = Path.Combine(m_folder, "cache");
        File.WriteAllText(folder, "");
        var assets = new Assets(folder);
        Run(assets.UpdateAndDownloadAll([new("first", Hash("one"), server.Address + "/f/1")], null));
        Assert.Equal("one", assets.GetData("first", false, false));
        // The file could be read above only from memory: a new instance on the same path finds
        // nothing.
        Assert.Empty(new Assets(folder).GetIndex());
    }

    /// <summary>Copies that were cut, changed or lost, and lines that are none, drop out when the cache is opened.</summary>
    [Fact]
    public void OnlyWholeCopiesCount()
    {
        File.WriteAllText(Path.Combine(m_folder, Hash("good")), "good");
        File.WriteAllText(Path.Combine(m_folder, Hash("cut short")), "cut");
        // This file does exist, so the "path" line below must fall for its form and not for a
        // missing file.
        File.WriteAllText(Path.Combine(m_folder, "elsewhere"), "x");
        // Only the last line holds. Before it come a line without a tab, a copy whose contents
        // don't match its hash, a hash without a file, a path in place of a hash, a hash in
        // capitals and one with a carriage return behind it.
        File.WriteAllText(Path.Combine(m_folder, "assets_index.txt"),
            $"no tab\nbad\t{Hash("cut short")}\nlost\t{Hash("lost")}\npath\t../{Path.GetFileName(m_folder)}/elsewhere\nupper\t{Hash("good").ToUpperInvariant()}\nreturn\t{Hash("good")}\r\ngood\t{Hash("good")}\n");
        Assert.Equal(["good"], new Assets(m_folder).GetIndex().Keys);
    }

    [Fact]
    public void AnAnswerThatLacksFilesIsAskedForAgain()
    {
        // The first answer brings one file of three, the second refuses, the third brings the
        // rest. The file that came is kept, so the later requests name just the other two.
        var answers = new Queue<(int, byte[])>([Ok(Record("one")), (503, []), Ok(Record("two"), Record("three"))]);
        using var server = new FileServer(_ => answers.Dequeue());
        AssetEntry[] list = [.. new[] { "one", "two", "three" }.Select(text => new AssetEntry(text, Hash(text), $"{server.Address}/{text}"))];
        var assets = new Assets(m_folder);
        Run(assets.UpdateAndDownloadAll(list, null));
        Assert.Equal(["/one/two/three", "/two/three", "/two/three"], server.Requests);
        Assert.All(list, entry => Assert.Equal(entry.Name, assets.GetData(entry.Name, false, false)));
    }

    [Theory]
    [InlineData("wrong", "Invalid hash for: ")]
    [InlineData("cut", "The answer ends in the middle of a file")]
    [InlineData("refused", "DownloadMultiRequest failed with error: 503")]
    [InlineData("empty", "DownloadMultiRequest failed with error: Empty response")]
    public void AFailedDownloadLeavesAllAsItWas(string kind, string error)
    {
        File.WriteAllText(Path.Combine(m_folder, Hash("old")), "old");
        File.WriteAllText(Path.Combine(m_folder, "assets_index.txt"), $"one\t{Hash("old")}\n");
        // In "wrong" the second file doesn't match its hash. In "cut" its record ends after 6 of 7
        // bytes: four of length and two of "two".
        using var server = new FileServer(_ => kind switch
        {
            "wrong" => Ok(Record("one"), Record("other")),
            "cut" => Ok(Record("one"), Record("two")[..6]),
            "empty" => (200, []),
            _ => (503, []),
        });
        AssetEntry[] list = [new("one", Hash("one"), server.Address + "/1"), new("two", Hash("two"), server.Address + "/2")];
        var failure = Assert.ThrowsAny<IOException>(() => Run(new Assets(m_folder).UpdateAndDownloadAll(list, null)));
        Assert.StartsWith(error, failure.Message);
        // A refusal or an empty answer is worth asking again, six requests in all; wrong or cut
        // contents fail at the first.
        Assert.Equal(kind is "refused" or "empty" ? 6 : 1, server.Requests.Count);
        // In "wrong" and "cut" the first file arrived whole, yet the index must still lead to the
        // old copy: an update counts as a whole or not at all.
        Assert.Equal("old", new Assets(m_folder).GetData("one", false, false));
    }

    [Fact]
    public void NothingThatTheServerNamesLeavesTheFolder()
    {
        var outside = Path.Combine(Path.GetDirectoryName(m_folder)!, "victim");
        // Each entry is bad in its own way: a hash that is a path, a name whose tab would split
        // its index line, and an empty hash.
        AssetEntry[] list = [new("a", "../victim", "http://127.0.0.1:1/"), new("tab\tbed", Hash("x"), "http://127.0.0.1:1/"), new("b", "", "http://127.0.0.1:1/")];
        // Run must end without an exception, so bad entries are passed over and don't fail the
        // update.
        Run(new Assets(m_folder).UpdateAndDownloadAll(list, null));
        Assert.Equal(["assets_index.txt"], Directory.GetFiles(m_folder).Select(Path.GetFileName));
        Assert.False(File.Exists(outside));
    }

    [Fact]
    public void FilesThatCameWithTheGameStandInForDownloads()
    {
        // The root is static and shared with other tests, so the finally block puts it back.
        var root = Content.Root;
        Content.Root = Path.Combine(m_folder, "content");
        try
        {
            Directory.CreateDirectory(Path.Combine(Content.Root, "tables"));
            File.WriteAllText(Path.Combine(Content.Root, "tables", "maps.csv"), "ID\n1\n");
            var assets = new Assets(Path.Combine(m_folder, "cache"));
            Assert.Null(assets.GetData("maps", false, false));
            // The second argument lets GetData fall back on the game's own files; without it, a
            // name that wasn't downloaded gives null.
            Assert.Equal("ID\n1\n", assets.GetData("maps", true, false));
            Assert.Null(assets.GetData("../../secret", true, false));
            Assert.Equal(["maps"], Assets.GetBuiltInNames());

            var ready = new List<(string, bool)>();
            // The listed hash equals that of the built-in file, so the update takes this one and
            // reports it as built in. From then on the name is found without the fallback.
            Run(assets.UpdateAndDownloadAll([new("maps", Hash("ID\n1\n"), "http://127.0.0.1:1/")], (name, _, builtIn) => ready.Add((name, builtIn))));
            Assert.Equal([("maps", true)], ready);
            Assert.Equal("ID\n1\n", assets.GetData("maps", false, false));
        }
        finally
        {
            Content.Root = root;
        }
    }
}
