namespace Zorth.Engine;

public enum LogLevel
{
    Info,
    Warning,
    Error,
}

/// <summary>What the program says of itself, from any thread: to the console and to a file that is turned over when it grows.</summary>
public static class Log
{
    private const long LargestFile = 4 * 1024 * 1024;

    private static readonly Lock s_lock = new();
    private static string? s_path;
    private static StreamWriter? s_file;

    /// <summary>Raised for every line, on the thread that wrote it.</summary>
    public static event Action<LogLevel, string>? Written;

    /// <summary>The least level that is shown on the console.</summary>
    public static LogLevel ConsoleLevel { get; set; } = LogLevel.Warning;

    /// <summary>Writes to this file from now on; the last one is kept beside it.</summary>
    public static void ToFile(string? path)
    {
        lock (s_lock)
        {
            s_file?.Dispose();
            s_file = null;
            s_path = path;
            if (path != null)
                Open(path);
        }
    }

    private static void Open(string path)
    {
        try
        {
            Directory.CreateDirectory(Path.GetDirectoryName(Path.GetFullPath(path))!);
            if (File.Exists(path))
                File.Move(path, path + ".old", true);
            s_file = new StreamWriter(path) { AutoFlush = true };
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Console.Error.WriteLine($"No log file: {e.Message}");
        }
    }

    public static void Info(string text) => Write(LogLevel.Info, text);

    public static void Warning(string text) => Write(LogLevel.Warning, text);

    public static void Error(string text) => Write(LogLevel.Error, text);

    /// <summary>Logs an exception with the place where it ended a call.</summary>
    public static void Exception(Exception e, object? where) => Write(LogLevel.Error, $"{where}: {e}");

    private static void Write(LogLevel level, string text)
    {
        lock (s_lock)
        {
            try
            {
                if (level >= ConsoleLevel)
                    Console.Error.WriteLine($"{level}: {text}");
            }
            catch (IOException)
            {
                // It may lead into a file on a full disk.
            }
            try
            {
                // What a full disk refuses is lost, but not the lines after it.
                s_file?.WriteLine($"{GameTime.UtcNow:yyyy-MM-dd HH:mm:ss.fff} {level} {text}");
                if (s_file?.BaseStream.Length > LargestFile)
                {
                    s_file.Dispose();
                    s_file = null;
                    Open(s_path!);
                }
            }
            catch (IOException)
            {
            }
        }
        Written?.Invoke(level, text);
    }
}
