/*
 * Puts header and body into one line and passes it to the engine's log at the level chosen by the
 * type: Log and Exception go out as Info, while Assert writes nothing.
 */
namespace Zorth;

public enum LogType
{
    Error,
    Assert,
    Warning,
    Log,
    Exception,
}

/// <summary>Writes to the program's log, each line with a tag in brackets before it.</summary>
public static class LogUtil
{
    public const string MessageTemplateShort = "[{0}] {1}";

    public static void Log(string? header, string? body, LogType logtype = LogType.Log)
    {
        var line = string.Format(MessageTemplateShort, header, body);
        switch (logtype)
        {
            case LogType.Error:
                Engine.Log.Error(line);
                break;
            case LogType.Warning:
                Engine.Log.Warning(line);
                break;
            case LogType.Assert:
                break;
            default:
                Engine.Log.Info(line);
                break;
        }
    }

    /// <summary>
    /// The message takes the tag's place and the null body formats as empty, so "hello" gives
    /// "[hello] ".
    /// </summary>
    public static void LogMessage(string? message, LogType logtype = LogType.Log) => Log(message, null, logtype);
}
