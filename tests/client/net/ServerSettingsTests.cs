/*
 * Checks which server addresses are accepted and how the settings file is written, read and
 * followed while the program runs. The second test takes one temporary file through all its
 * stages: saved and loaded, changed under ServerEnvironment, and then broken in several ways.
 * ServerEnvironment is static, so the address it had before is put back.
 */
using Zorth.Client.Startup;
using Zorth.Rules.Net;

namespace Zorth.Client.Tests;

public class ServerSettingsTests
{
    /// <summary>
    /// 64 hex digits, a form that Load accepts as a key.
    /// </summary>
    private static readonly string s_key = new('a', 64);

    /// <summary>
    /// Plain http passes for the loopback hosts alone. The host is compared as a whole:
    /// 127.0.0.1.example.org merely begins like one and is refused.
    /// </summary>
    [Theory]
    [InlineData("https://login.example.org/zorth", true)]
    [InlineData("http://127.0.0.1:5000", true)]
    [InlineData("http://localhost:5000", true)]
    [InlineData("http://[::1]:5000", true)]
    [InlineData("http://login.example.org", false)]
    [InlineData("http://127.0.0.1.example.org", false)]
    [InlineData("ftp://127.0.0.1", false)]
    [InlineData("", false)]
    public void ClearTextStaysOnThisMachine(string address, bool isSafe) => Assert.Equal(isSafe, ServerSettings.IsSafeAddress(address));

    [Fact]
    public void FileRoundTripsAndIsPrivate()
    {
        var path = Path.GetTempFileName();
        try
        {
            var settings = new ServerSettings { Name = "test", Address = "http://127.0.0.1:5000", LoginClientKey = s_key, LoginServerKey = s_key };
            // GetTempFileName has already made the file, on Unix open to its owner alone. It is
            // deleted so that the mode checked below is the one that Save gives.
            File.Delete(path);
            settings.Save(path);
            Assert.Equal(settings, ServerSettings.Load(path));
            if (!OperatingSystem.IsWindows())
                Assert.Equal(UnixFileMode.UserRead | UnixFileMode.UserWrite, File.GetUnixFileMode(path));

            // A server that is started anew is found without starting the game anew; a file that is just being written changes nothing.
            var before = ServerEnvironment.ServerURL;
            ServerEnvironment.UseFile(path);
            (settings with { Address = "http://127.0.0.1:6000" }).Save(path);
            // Moves the write time on, so that the two saves differ in it even when they fall
            // within one tick of the file system's clock.
            File.SetLastWriteTimeUtc(path, DateTime.UtcNow.AddSeconds(5));
            ServerEnvironment.Refresh();
            Assert.Equal("http://127.0.0.1:6000", ServerEnvironment.ServerURL);
            File.WriteAllText(path, "{");
            ServerEnvironment.Refresh();
            Assert.Equal("http://127.0.0.1:6000", ServerEnvironment.ServerURL);
            ServerEnvironment.ServerURL = before;

            // A server of an earlier version says how it read the captain's files.
            File.WriteAllText(path, $$"""{ "address": "http://127.0.0.1:5000", "login_client_key": "{{s_key}}", "login_server_key": "{{s_key}}", "account_fate": "Lost" }""");
            // The name in the file, account_fate, differs from the property that it fills;
            // renaming one must leave the other readable.
            Assert.Equal("Lost", ServerSettings.Load(path).AccountLoadResult);

            (settings with { LoginServerKey = "short" }).Save(path);
            // Save writes the short key without complaint and Load refuses it, with the path in
            // the message to tell which file is wrong.
            Assert.Contains(path, Assert.Throws<FormatException>(() => ServerSettings.Load(path)).Message);
            // JSON that is cut off, a bare null and a key that is null all have to end in the same
            // FormatException, so that a caller has one kind to catch.
            foreach (var broken in (string[])["{ \"address\": ", "null", $$"""{ "address": "http://127.0.0.1:5000", "login_client_key": null, "login_server_key": "{{s_key}}" }"""])
            {
                File.WriteAllText(path, broken);
                Assert.Throws<FormatException>(() => ServerSettings.Load(path));
            }
        }
        finally
        {
            File.Delete(path);
        }
    }
}
