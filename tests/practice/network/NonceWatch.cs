using System.Collections.Concurrent;
using System.Runtime.CompilerServices;
using Zorth.Rules.Net;

namespace Zorth.Practice.Tests;

/// <summary>Remembers every nonce that any test uses: the same one twice under one key would give the message away.</summary>
internal static class NonceWatch
{
    private static readonly ConcurrentDictionary<(int Key, ulong Nonce), bool> s_used = new();

    public static int Repeats;

    [ModuleInitializer]
    internal static void Begin()
    {
        Trace.Listener = new Quiet();
        NonceLog.Used = (key, nonce) =>
        {
            if (s_used.TryAdd((key, nonce), true))
                return;
            Interlocked.Increment(ref Repeats);
            throw new InvalidOperationException($"Nonce {nonce:x16} came twice under key {key}");
        };
    }

    /// <summary>Bad networks are what these tests are about.</summary>
    internal sealed class Quiet : Trace.IListener
    {
        public void LogFormat(string format, params object?[] args) { }
        public void LogWarningFormat(string format, params object?[] args) { }
        public void LogErrorFormat(string format, params object?[] args) { }
    }
}
