/*
 * Runs the user's preferences against a real temporary folder, which each test gets for itself and
 * loses again in Dispose. A test plays several runs of a program by opening the same folder again
 * and comparing what comes back. In between it damages, blocks or deletes the files by hand, to
 * see which copy is read and what is reported. Preferences and UserFolder are static, so a test
 * has to leave no open folder and no claim behind for the next one.
 */
using System.Runtime.InteropServices;

namespace Zorth.Engine.Tests;

public sealed class PreferencesTests : IDisposable
{
    private readonly string m_folder = Directory.CreateTempSubdirectory("gullwake-preferences").FullName;

    public void Dispose()
    {
        // The state is static and would outlast this object: the preferences leave the folder and
        // the claims are given back before the folder is deleted under them.
        Preferences.Open(null);
        UserFolder.ReleaseClaims();
        Directory.Delete(m_folder, true);
    }

    private string File(string name) => Path.Combine(m_folder, name);

    /// <summary>
    /// One whole run of a program: open, change, save. Two calls in a row leave the second value in
    /// preferences.json and the first in preferences.json.last, which the tests of broken files
    /// build on.
    /// </summary>
    private void Store(int value)
    {
        Preferences.Open(m_folder);
        Preferences.Set("value", value);
        Preferences.Save();
    }

    [Fact]
    public void ValuesOutliveTheProgramAndAreForTheUserOnly()
    {
        Store(1);
        // Nothing saves this value explicitly. It is expected again after the next Open, so
        // opening must first write what is still pending.
        Preferences.Set("unsaved", 0.25f);
        Assert.Equal(0.25f, Preferences.GetFloat("unsaved"));
        Preferences.Open(m_folder);
        Assert.Equal((1, 0.25f, 7), (Preferences.GetInt("value"), Preferences.GetFloat("unsaved"), Preferences.GetInt("missing", 7)));
        if (!OperatingSystem.IsWindows())
            Assert.All(Directory.GetFiles(m_folder), path => Assert.Equal(UnixFileMode.UserRead | UnixFileMode.UserWrite, System.IO.File.GetUnixFileMode(path)));
    }

    [Fact]
    public void TwoGamesAtOnceKeepTheirFilesApart()
    {
        Preferences.Open(m_folder);
        Assert.True(UserFolder.Claim("running"));
        Assert.True(UserFolder.Claim("other files"));
        // One name that is taken is enough to fail the claim, even though "third files" is free.
        // The folder then moves on to the same path with "-2" at its end.
        Assert.False(UserFolder.Claim("third files", "running"));
        Assert.Equal(m_folder + "-2", UserFolder.Path);
        // The second folder lies beside m_folder and not in it, so Dispose wouldn't remove it. Its
        // claims have to go first.
        UserFolder.ReleaseClaims();
        Directory.Delete(UserFolder.Path, true);
    }

    [DllImport("libc")]
    private static extern int setfsuid(int user);

    /// <summary>Only who may do everything can try it: others stay themselves, and the folder is theirs.</summary>
    [Fact]
    public void AFolderOfSomebodyElseThatAllMayWriteIsKeptForOneGameToo()
    {
        if (!OperatingSystem.IsLinux())
            return;
        const int NOBODY = 65534;
        // The loop below climbs from the test's folder as long as the names start with "gullwake".
        // The mask 0b111_111 adds read, write and enter for the group and for others, and leaves
        // the owner's bits alone.
        Preferences.Open(m_folder);
        // The group and all others may read, write and enter, also on the way there through the tests' own folders.
        for (var folder = m_folder; Path.GetFileName(folder).StartsWith("gullwake", StringComparison.Ordinal); folder = Path.GetDirectoryName(folder)!)
            System.IO.File.SetUnixFileMode(folder, System.IO.File.GetUnixFileMode(folder) | (UnixFileMode)0b111_111);
        // Opened before the change of user and held without sharing until the test ends, so that
        // the claim of "theirs" below meets a file that is in use and belongs to another user.
        using var theirs = new FileStream(File("theirs"), FileMode.Create, FileAccess.ReadWrite, FileShare.None);
        // The call changes the user for file access on this thread only and returns the one
        // before. So nothing up to the finally block may move to another thread, as an await
        // could.
        var user = setfsuid(NOBODY);
        try
        {
            Assert.True(UserFolder.Claim("running"));
            Assert.False(UserFolder.Claim("running"));
            Preferences.Open(m_folder);
            Assert.False(UserFolder.Claim("theirs"));
        }
        finally
        {
            // Test threads are used again. Without this, later tests and Dispose would reach for
            // their files as the wrong user.
            _ = setfsuid(user);
        }
    }

    [Fact]
    public void AFolderThatRefusesIsNoSecondGameAndKeepsNobodyFromPlaying()
    {
        Preferences.Open(m_folder);
        Assert.True(UserFolder.CanStore());
        if (!OperatingSystem.IsWindows())
        {
            // A link to itself can't be opened, which is an error of the disk and no other game.
            System.IO.File.CreateSymbolicLink(File("looped"), File("looped"));
            // The claim succeeds although its file can't be opened: only a file held by another
            // game counts as a refusal. The path therefore stays without "-2".
            Assert.True(UserFolder.Claim("looped"));
            Assert.Equal(m_folder, UserFolder.Path);
        }
        // A plain file stands where a parent folder would be needed, so the folder below can't be
        // created on any system. The values must then live in memory, and Save must not throw.
        System.IO.File.WriteAllText(File("no folder"), "");
        Preferences.Open(File("no folder/gullwake"));
        Preferences.Set("value", 5);
        Preferences.SetSecret("token", "open sesame");
        Preferences.Save();
        Assert.Equal((5, "open sesame", false), (Preferences.GetInt("value"), Preferences.GetSecret("token"), UserFolder.CanStore()));
        // It has been told.
        Assert.False(WriteErrorReporter.TakeNewFailure());
    }

    /// <summary>On Windows a scanner or a backup that reads the file for a moment makes the first attempts fail. The other systems let a read file go.</summary>
    [Fact]
    public void AFileThatIsReadForAMomentIsSavedAndAFullDiskIsToldAtOnce()
    {
        Store(1);
        // On Windows this stream keeps others from writing or replacing the file. Store(2) starts
        // while it is open, so saving has to go on trying for longer than the 100 milliseconds
        // until the task lets go.
        var reader = new FileStream(File("preferences.json"), FileMode.Open, FileAccess.Read, FileShare.Read);
        var end = Task.Run(() =>
        {
            Thread.Sleep(100);
            reader.Dispose();
        });
        Store(2);
        end.Wait();
        Preferences.Open(m_folder);
        Assert.Equal(2, Preferences.GetInt("value"));

        var attempts = 0;
        // Fails the first calls and then succeeds. The error gets the form in which .NET reports
        // Windows errors: 32 becomes 0x80070020. The constant is too large for an int, hence
        // unchecked.
        void FailWith(int error, int times)
        {
            if (++attempts <= times)
                throw new IOException("", unchecked((int)0x80070000) | error);
        }
        const int SHARING_VIOLATION = 32, DISK_FULL = 112;
        // A reader goes away, so it is worth another try: two failures and one success make three
        // attempts. A full disk doesn't pass by waiting, so its error must come out after the
        // first.
        AtomicFile.WaitForReaders(() => FailWith(SHARING_VIOLATION, 2));
        Assert.Equal(3, attempts);
        attempts = 0;
        Assert.Throws<IOException>(() => AtomicFile.WaitForReaders(() => FailWith(DISK_FULL, 2)));
        Assert.Equal(1, attempts);
    }

    /// <summary>
    /// The cases are an empty file, one cut off in the middle, one that is no JSON, one with a
    /// single changed word that still looks whole, and null for a file that is missing.
    /// </summary>
    [Theory]
    [InlineData("")]
    [InlineData("{\"value\":\"2")]
    [InlineData("no settings at all")]
    [InlineData("one letter")]
    [InlineData(null)]
    public void ABrokenFileIsSetAsideForTheLastGoodOne(string? broken)
    {
        Store(1);
        Store(2);
        Preferences.Open(null);
        if (broken == null)
            System.IO.File.Delete(File("preferences.json"));
        else
            System.IO.File.WriteAllText(File("preferences.json"), broken == "one letter" ? System.IO.File.ReadAllText(File("preferences.json")).Replace("value", "valve") : broken);
        Preferences.Open(m_folder);
        Assert.Equal(1, Preferences.GetInt("value"));
        // The broken file is kept under another name, unless there was none. Nothing counts as
        // lost as long as the last good copy could be read.
        Assert.Equal((broken != null, false), (System.IO.File.Exists(File("preferences.json.broken")), Preferences.AreLost));
        Store(3);
        Preferences.Open(m_folder);
        Assert.Equal(3, Preferences.GetInt("value"));
    }

    [Fact]
    public void WhoLosesAllSettingsIsToldAndANewcomerIsNot()
    {
        Preferences.Open(m_folder);
        Assert.False(Preferences.AreLost);
        Store(1);
        Store(2);
        Preferences.Open(null);
        // With both copies broken there is nothing to fall back on: the value is the default 0 and
        // the loss is reported. The next good save ends that state.
        foreach (var name in (string[])["preferences.json", "preferences.json.last"])
            System.IO.File.WriteAllText(File(name), "{ broken");
        Preferences.Open(m_folder);
        Assert.Equal((0, true), (Preferences.GetInt("value"), Preferences.AreLost));
        Store(3);
        Preferences.Open(m_folder);
        Assert.Equal((3, false), (Preferences.GetInt("value"), Preferences.AreLost));
    }

    [Fact]
    public void WhatAFullDiskRefusesIsWrittenWhenThereIsRoom()
    {
        Store(1);
        // Folders under the files' names refuse them, as a full disk does.
        DirectoryInfo[] full = [Directory.CreateDirectory(File("preferences.key.new")), Directory.CreateDirectory(File("preferences.json.new"))];
        Preferences.SetSecret("token", "open sesame");
        Preferences.Save();
        Assert.Equal("open sesame", Preferences.GetSecret("token"));
        // The key's folder goes first. After the first round the key can be written but the
        // settings still can't, so the old file must stand without the token. Only the Save of the
        // second round brings both to disk.
        foreach (var folder in full)
        {
            Assert.DoesNotContain("token", System.IO.File.ReadAllText(File("preferences.json")));
            folder.Delete();
            Preferences.Save();
        }
        Preferences.Open(m_folder);
        Assert.Equal(("open sesame", 1), (Preferences.GetSecret("token"), Preferences.GetInt("value")));
    }

    [Fact]
    public void SecretsAreNotInTheClear()
    {
        Preferences.Open(m_folder);
        Preferences.SetSecret("token", "open sesame");
        // Stored as plain text and read as a secret below: GetSecret must also accept values that
        // were never encrypted.
        Preferences.Set("old", "from before");
        Preferences.Open(m_folder);
        Assert.Equal(("open sesame", "from before", "none"), (Preferences.GetSecret("token"), Preferences.GetSecret("old"), Preferences.GetSecret("missing", "none")));
        Assert.DoesNotContain("sesame", System.IO.File.ReadAllText(File("preferences.json")));
        // The preferences stay open while the key file goes. The secret must then read as empty
        // and neither throw nor return its encrypted form.
        System.IO.File.Delete(File("preferences.key"));
        Assert.Equal("", Preferences.GetSecret("token"));
    }
}
