using System.Diagnostics;
using System.Globalization;
using System.Runtime.InteropServices;
using Microsoft.Win32;

namespace Zorth.Engine;

/// <summary>The machine and its screen.</summary>
public static class Device
{
    private static float s_density = 96;
    private static string s_clipboard = "";

    /// <summary>Size of the drawn picture in pixels.</summary>
    public static int ScreenWidth { get; private set; } = 1600;

    public static int ScreenHeight { get; private set; } = 900;

    /// <summary>How much of each edge a camera hole or a rounded corner covers, in pixels. A desktop's screen has none; tests set them.</summary>
    public static (float Left, float Bottom, float Right, float Top) CoveredEdges { get; set; }

    /// <summary>The part of the screen that nothing covers, in pixels.</summary>
    public static (float Left, float Bottom, float Right, float Top) SafeArea =>
        (CoveredEdges.Left, CoveredEdges.Bottom, ScreenWidth - CoveredEdges.Right, ScreenHeight - CoveredEdges.Top);

    /// <summary>The pixels per inch of the monitor; never 0. The window sets it, and tests do.</summary>
    public static float Density
    {
        get => s_density;
        set => s_density = value > 1 ? value : 96;
    }

    public static event Action? ScreenChanged;

    /// <summary>The functions of the window's clipboard; null without a window.</summary>
    internal static (Func<string> Get, Action<string> Set)? WindowClipboard;

    /// <summary>The function that opens links; tests replace it.</summary>
    public static Func<Uri, bool> LinkOpener { get; set; } = OpenWithSystem;

    /// <summary>The function that shows a folder in the system's file manager; tests replace it.</summary>
    public static Func<string, bool> FolderOpener { get; set; } = ShowWithSystem;

    /// <summary>Whether the window has the focus.</summary>
    public static bool IsFocused { get; set; } = true;

    /// <summary>The function that shows a notification on the desktop, with title and text; tests replace it. Its last argument is called if that fails.</summary>
    public static Action<string, string, Action> Notifier { get; set; } = NotifyWithSystem;

    public static string Clipboard
    {
        get => WindowClipboard?.Get() ?? s_clipboard;
        set
        {
            s_clipboard = value;
            WindowClipboard?.Set(value);
        }
    }

    public static string OperatingSystem => RuntimeInformation.OSDescription;

    public static string Model => $"{RuntimeInformation.OSArchitecture} desktop";

    public static int Processors => Environment.ProcessorCount;

    public static long MemoryMegabytes => GC.GetGCMemoryInfo().TotalAvailableMemoryBytes / (1024 * 1024);

    /// <summary>The processor's highest frequency; 0 where the system doesn't tell it.</summary>
    public static int ProcessorMegahertz
    {
        get
        {
            if (System.OperatingSystem.IsWindows())
                return Registry.GetValue(@"HKEY_LOCAL_MACHINE\HARDWARE\DESCRIPTION\System\CentralProcessor\0", "~MHz", null) as int? ?? 0;
            const string highest = "/sys/devices/system/cpu/cpu0/cpufreq/cpuinfo_max_freq", all = "/proc/cpuinfo";
            try
            {
                if (File.Exists(highest))
                    return int.Parse(File.ReadAllText(highest), CultureInfo.InvariantCulture) / 1000;
                var line = File.Exists(all) ? File.ReadLines(all).FirstOrDefault(line => line.StartsWith("cpu MHz", StringComparison.Ordinal)) : null;
                return line == null ? 0 : (int)double.Parse(line[(line.IndexOf(':') + 1)..], CultureInfo.InvariantCulture);
            }
            catch (Exception e) when (e is IOException or UnauthorizedAccessException or FormatException)
            {
                return 0;
            }
        }
    }

    public static string GraphicsCard { get; internal set; } = "none";

    /// <summary>The graphics card's own memory; 0 where the driver doesn't tell it.</summary>
    public static long GraphicsMemoryMegabytes { get; internal set; }

    /// <summary>Whether there is a window in which frames can be seen.</summary>
    public static bool HasPicture { get; internal set; }

    internal static void UseScreen(int width, int height)
    {
        if (width <= 0 || height <= 0 || (width, height) == (ScreenWidth, ScreenHeight))
            return;
        ScreenWidth = width;
        ScreenHeight = height;
        ScreenChanged?.Invoke();
    }

    /// <summary>Opens an http or https address in the browser and returns whether that worked. Other addresses are refused, since desktops would run files.</summary>
    public static bool OpenLink(string? address)
    {
        if (!Uri.TryCreate(address, UriKind.Absolute, out var uri) || uri.Scheme != Uri.UriSchemeHttp && uri.Scheme != Uri.UriSchemeHttps)
        {
            Log.Warning("A link was not opened: only absolute http and https addresses are");
            return false;
        }
        return LinkOpener(uri);
    }

    private static bool OpenWithSystem(Uri uri) => Open(uri.AbsoluteUri);

    /// <summary>Only folders are opened, no files, since desktops would run some.</summary>
    private static bool ShowWithSystem(string folder) => Directory.Exists(folder) && Open(Path.GetFullPath(folder));

    private static bool Open(string what)
    {
        try
        {
            var start = System.OperatingSystem.IsWindows()
                ? new ProcessStartInfo(what) { UseShellExecute = true }
                : new ProcessStartInfo(System.OperatingSystem.IsMacOS() ? "open" : "xdg-open") { ArgumentList = { what } };
            using var process = Process.Start(start);
            return true;
        }
        catch (Exception e) when (e is System.ComponentModel.Win32Exception or InvalidOperationException or FileNotFoundException)
        {
            Log.Warning($"No program of the system could be opened: {e.Message}");
            return false;
        }
    }

    /// <summary>The texts are passed as arguments of their own, so they can't become part of a command, and without markup.</summary>
    private static void NotifyWithSystem(string title, string text, Action failed)
    {
        var plain = text.Replace("&", "&amp;").Replace("<", "&lt;").Replace(">", "&gt;");
        ProcessStartInfo? start =
            System.OperatingSystem.IsLinux() ? new("notify-send") { ArgumentList = { "--app-name", title, "--", title, plain } }
            : System.OperatingSystem.IsMacOS()
            ? new("osascript") { ArgumentList = { "-e", "on run a", "-e", "display notification (item 2 of a) with title (item 1 of a)", "-e", "end run", title, text } }
            : null;
        if (start == null)
        {
            failed();
            return;
        }
        start.RedirectStandardError = true;
        Task.Run(async () =>
        {
            using var process = Process.Start(start)!;
            await process.WaitForExitAsync();
            return process.ExitCode == 0;
        }).ContinueWith(shown =>
        {
            if (!shown.IsCompletedSuccessfully || !shown.Result)
                MainThread.Post(failed);
        }, TaskScheduler.Default);
    }
}
