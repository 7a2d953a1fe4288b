namespace Zorth.Engine;

public enum LogLevel
{
    Info,
    Warning,
    Error,
}

/// <summary>The program's log, for all threads. It goes to the console and to a file; a file that has grown too large is renamed to ".old" and a new one begun.</summary>
public static class Log
{
    private const long LargestFile = 4 * 1024 * 1024;

    private static readonly Lock s_lock = new();
    private static string? s_path;
    private static StreamWriter? s_file;

    /// <summary>Raised for every line, on the thread that wrote it.</summary>
    public static event Action<LogLevel, string>? Written;

    /// <summary>The lowest level that is also written to the console.</summary>
    public static LogLevel ConsoleLevel { get; set; } = LogLevel.Warning;

    /// <summary>Sets the file to write to; null for none. An old file with this name is kept as ".old".</summary>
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

    /// <summary>Logs an exception, with the name of the object or stage that it came from.</summary>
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
                // The console may be redirected to a file on a full disk.
            }
            try
            {
                // On a full disk this line is lost, but later ones are tried again.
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
