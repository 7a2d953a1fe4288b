/*
 * Forwards the transport's messages, at three levels, to whichever listener is set at the moment
 * of the call. The static methods pass format and arguments on untouched, so only a listener that
 * writes spends time on formatting. Until another listener is set, messages go to the program's
 * log.
 */
using System.Globalization;
using Zorth.Engine;

namespace Zorth.Rules.Net;

/// <summary>The log messages of the transport, which go to one listener.</summary>
public static class Trace
{
    public interface IListener
    {
        void LogFormat(string format, params object?[] args);
        void LogWarningFormat(string format, params object?[] args);
        void LogErrorFormat(string format, params object?[] args);
    }

    /// <summary>Writes the messages to the program's log.</summary>
    public sealed class EngineLogListener : IListener
    {
        public void LogFormat(string format, params object?[] args) => Log.Info(Format(format, args));

        public void LogWarningFormat(string format, params object?[] args) => Log.Warning(Format(format, args));

        public void LogErrorFormat(string format, params object?[] args) => Log.Error(Format(format, args));

        /// <summary>
        /// Without arguments the text is written as it stands, so braces in it can't cause a
        /// FormatException. The invariant culture keeps numbers alike on every machine: 1.5 never
        /// becomes "1,5".
        /// </summary>
        private static string Format(string format, object?[] args) =>
            args.Length == 0 ? format : string.Format(CultureInfo.InvariantCulture, format, args);
    }

    /// <summary>Discards all messages, for servers: data from strangers could fill the log.</summary>
    public sealed class Silence : IListener
    {
        public void LogFormat(string format, params object?[] args) { }
        public void LogWarningFormat(string format, params object?[] args) { }
        public void LogErrorFormat(string format, params object?[] args) { }
    }

    /// <summary>
    /// Volatile, so that threads already sending messages see a replaced listener without a lock.
    /// </summary>
    private static volatile IListener s_listener = new EngineLogListener();

    /// <summary>
    /// Must not be null, since the methods below call it unchecked.
    /// </summary>
    public static IListener Listener
    {
        get => s_listener;
        set => s_listener = value;
    }

    public static void TraceInformation(string format, params object?[] args) => s_listener.LogFormat(format, args);

    public static void TraceWarning(string format, params object?[] args) => s_listener.LogWarningFormat(format, args);

    public static void TraceError(string format, params object?[] args) => s_listener.LogErrorFormat(format, args);
}
