/*
 * Starts the built program and its shell scripts as separate processes and judges them by exit
 * code, output and the files they leave. Start and StartFrom launch the program with a temporary
 * folder as its user folder and without a display; Run and RunFrom also wait for its end and
 * collect what it wrote. Tests of a running server use Start instead, read its first line of
 * output as the sign that its settings file is written, and end the process themselves.
 */
using System.Diagnostics;
using Zorth.Engine;
using Zorth.Game;
using Zorth.Practice;
using Zorth.Rules.Net;

namespace Zorth.Journeys;

/// <summary>The program itself, as a terminal starts it, on a machine without a screen.</summary>
public sealed class ProgramTests : IDisposable
{
    /// <summary>
    /// Serves as the program's user folder, so logs, settings and accounts land here and not with
    /// the real user. xUnit makes a new instance for each test case, so none sees another's files.
    /// </summary>
    private readonly string m_folder = Directory.CreateTempSubdirectory("gullwake-program").FullName;

    public void Dispose() => Directory.Delete(m_folder, true);

    private string FileOf(string name) => Path.Combine(m_folder, name);

    private Process Start(params string[] words) => StartFrom(AppContext.BaseDirectory, words);

    private Process StartFrom(string folder, string[] words)
    {
        var program = Path.Combine(folder, "gullwake");
        var start = OperatingSystem.IsWindows() ? new ProcessStartInfo(program + ".exe", words) : new ProcessStartInfo("dotnet", [program + ".dll", .. words]);
        // A program ignores the signals that its parent ignored, such as those of tests that run in the background.
        if (OperatingSystem.IsLinux())
            start = new ProcessStartInfo("env", ["--default-signal", start.FileName, .. start.ArgumentList]);
        start.RedirectStandardOutput = start.RedirectStandardError = true;
        start.WorkingDirectory = folder;
        start.Environment[UserFolder.Variable] = m_folder;
        // Without these two variables a Linux program finds no screen, even if the tests run on a
        // desktop.
        start.Environment.Remove("DISPLAY");
        start.Environment.Remove("WAYLAND_DISPLAY");
        return Process.Start(start)!;
    }

    private (int Code, string Says, string Complains) Run(params string[] words) => RunFrom(AppContext.BaseDirectory, words);

    private (int Code, string Says, string Complains) RunFrom(string folder, params string[] words)
    {
        using var program = StartFrom(folder, words);
        // Errors are read in the background while the output is read to its end. Read one after
        // the other, a full pipe of the second could block the program and with it the test.
        var complaints = program.StandardError.ReadToEndAsync();
        var says = program.StandardOutput.ReadToEnd();
        program.WaitForExit();
        return (program.ExitCode, says.Trim(), complaints.Result.Trim());
    }

    [Fact]
    public void WhatGoesWrongIsSaidInWordsAndStandsInTheLog()
    {
        Assert.Equal((0, Options.Help, ""), Run("--help"));

        // The folder "missing" is never made, so the settings file can't be created and the server
        // has to give up at once, with a single line.
        var (code, _, complaint) = Run("--serve", FileOf("missing/server.json"));
        Assert.Equal(2, code);
        Assert.StartsWith("The server's settings can't be written: ", complaint);
        Assert.DoesNotContain("\n", complaint);

        // Elsewhere there is always a screen, and the game would wait for its player.
        if (!OperatingSystem.IsLinux())
            return;
        (code, _, _) = Run();
        Assert.Equal(1, code);
        Assert.Contains("The game ends: System.InvalidOperationException: No window could be opened", File.ReadAllText(FileOf("gullwake.log")));
    }

    /// <summary>Ctrl+C, a shutdown and a closed terminal.</summary>
    [Theory]
    [InlineData("INT")]
    [InlineData("TERM")]
    [InlineData("HUP")]
    public void ASignalEndsItProperly(string signal)
    {
        if (!OperatingSystem.IsLinux())
            return;
        var settings = FileOf("server.json");
        // On Linux the program is started through env, which replaces itself with it and keeps the
        // process id. So server.Id is the program's own, and the signals below reach it directly.
        using var server = Start("--serve", settings);
        try
        {
            server.StandardOutput.ReadLine();
            Assert.True(File.Exists(settings));
            // Systems often send two in a row.
            Process.Start("sh", ["-c", $"kill -{signal} {server.Id}; kill -HUP {server.Id}"]).WaitForExit();
            Assert.True(server.WaitForExit(TimeSpan.FromMinutes(1)));
            // A process that a signal kills outright reports 128 plus its number, such as 143 for
            // TERM; 0 shows that the program ended by its own way out, which also removes the
            // settings.
            Assert.Equal(0, server.ExitCode);
            Assert.False(File.Exists(settings));
        }
        finally { server.Kill(); }
    }

    /// <summary>
    /// A picture passes with one opaque pixel whose red is more than 50 above its blue: (180, 60,
    /// 50, 255) will do, (40, 90, 160, 255) won't.
    /// </summary>
    [Fact]
    public void ItsIconHasAShipInEachSize()
    {
        using var icon = typeof(Options).Assembly.GetManifestResourceStream("gullwake.ico")!;
        var file = new byte[icon.Length];
        icon.ReadExactly(file);
        var pictures = IconFile.Read(file).Select(png => PictureFile.Read(png)!.Value).ToList();
        Assert.Equal([16, 24, 32, 48, 64, 128, 256], pictures.Select(picture => picture.Width));
        // Where it is red and opaque, there is a hull on the blue sea.
        Assert.All(pictures, picture => Assert.Contains(picture.Pixels.Chunk(4), pixel => pixel[0] > pixel[2] + 50 && pixel[3] == 255));
    }

    /// <summary>Without a library for its window, the game would end with an exception about a missing file.</summary>
    [Theory]
    [InlineData("play")]
    [InlineData("test")]
    public void OnAMachineWithoutAWindowLibraryBothCommandsSaySo(string command)
    {
        if (!OperatingSystem.IsLinux())
            return;
        // The only program that they find.
        var uname = FileOf("uname");
        File.WriteAllText(uname, "#!/bin/sh\necho Linux aarch64\n");
        File.SetUnixFileMode(uname, UnixFileMode.UserRead | UnixFileMode.UserExecute);
        var start = new ProcessStartInfo("/bin/bash", [Path.Combine(Content.Root, "..", command)]) { RedirectStandardOutput = true, RedirectStandardError = true };
        // With this folder as the whole search path, the script finds the uname written above and
        // no other program, so it believes in the foreign machine. Bash itself is started by its
        // full path.
        start.Environment["PATH"] = m_folder;
        using var program = Process.Start(start)!;
        Assert.Contains("no build for Linux aarch64", program.StandardOutput.ReadToEnd());
        program.WaitForExit();
        Assert.Equal(1, program.ExitCode);
    }

    [Fact]
    public void AProgramThatWasCarriedWithoutItsContentSaysSo()
    {
        var folder = Directory.CreateDirectory(Path.Combine(m_folder, "carried")).FullName;
        // Only files directly in the folder are copied, no subfolders, which is what leaves the
        // content behind.
        foreach (var file in Directory.EnumerateFiles(AppContext.BaseDirectory))
            File.Copy(file, Path.Combine(folder, Path.GetFileName(file)));
        foreach (var words in (string[][])[["--seconds", "5"], ["--serve", FileOf("server.json")]])
        {
            var (code, _, complaint) = RunFrom(folder, words);
            Assert.Equal((1, $"Error: The game is not complete: The folder {Path.Combine(folder, "content")} is missing"), (code, complaint.Split(". ")[0]));
        }
    }

    /// <summary>Each is told before anything begins; on another server its settings tell it.</summary>
    [Fact]
    public void DamagedFilesAreToldToThePlayer()
    {
        foreach (var name in (string[])["practice.json", "preferences.json", "preferences.json.last"])
            File.WriteAllText(FileOf(name), "{ broken");
        var settings = Path.Combine(m_folder, "server.json");
        using var server = Start("--serve", settings);
        try
        {
            server.StandardOutput.ReadLine();
            var ours = UserFolder.Path;
            // Preferences are static and shared with the other tests in this process, so they are
            // led away from the damaged folder before anything is asserted; a failing check can't
            // leave them there.
            Preferences.Open(m_folder);
            var notices = Notices.Find(null, ServerSettings.Load(settings), true);
            Preferences.Open(ours);
            Preferences.Open(null);
            Assert.Equal([new Notice("LostCaptainAlert", m_folder), new Notice("LostSettingsAlert", m_folder)], notices);
            Assert.Equal("RunsAlreadyAlert", Notices.Find(AccountLoadResult.Whole, null, true).Single().Alert);
        }
        finally
        {
            server.Kill();
            // Kill doesn't wait for the end, and Dispose deletes the folder in which the server
            // works.
            server.WaitForExit();
        }
    }
}
