using System.Diagnostics;
using System.Runtime.InteropServices;
using Microsoft.Win32;

namespace Zorth.Game;

/// <summary>
/// Catches the signals that end a program: Ctrl+C, a terminal that closes, a system that shuts down. They would end it at once, and what goes on would be lost,
/// such as a battle. Dispose of this when everything is saved.
/// </summary>
internal sealed class EndSignals : IDisposable
{
    /// <summary>
    /// How long the program may take to end. A signal that comes later ends it at once, since it hangs. An earlier one doesn't: a closed terminal and a shutdown
    /// send several in a row.
    /// </summary>
    private static readonly TimeSpan s_patience = TimeSpan.FromSeconds(5);

    private readonly ManualResetEventSlim m_caught = new(), m_saved = new();
    private readonly PosixSignalRegistration[] m_registrations;
    private long m_caughtAt;

    public EndSignals()
    {
        m_registrations = [.. new[] { PosixSignal.SIGINT, PosixSignal.SIGTERM, PosixSignal.SIGHUP }.Select(signal => PosixSignalRegistration.Create(signal, OnSignal))];
        // Windows sends a program with a window no signal when it shuts down.
        if (OperatingSystem.IsWindows())
            SystemEvents.SessionEnded += OnSessionEnded;
    }

    /// <summary>Whether a signal has come, so that the program should end.</summary>
    public bool HaveCome => m_caught.IsSet;

    /// <summary>Waits for a signal, at most for the given time.</summary>
    public void Wait(TimeSpan longest) => m_caught.Wait(longest);

    /// <summary>The system calls this on a thread of its own, as it does <see cref="OnSessionEnded"/>.</summary>
    private void OnSignal(PosixSignalContext signal)
    {
        if (HaveCome && Stopwatch.GetElapsedTime(m_caughtAt) > s_patience)
            return;
        signal.Cancel = true;
        if (signal.Signal == PosixSignal.SIGHUP)
        {
            // Writing to a terminal that has closed throws an exception.
            Console.SetOut(TextWriter.Null);
            Console.SetError(TextWriter.Null);
        }
        End(signal.Signal != PosixSignal.SIGINT);
    }

    private void OnSessionEnded(object sender, SessionEndedEventArgs session) => End(true);

    /// <param name="isLast">Whether Windows ends the program as soon as the caller returns.</param>
    private void End(bool isLast)
    {
        if (!HaveCome)
            m_caughtAt = Stopwatch.GetTimestamp();
        m_caught.Set();
        if (isLast && OperatingSystem.IsWindows())
            m_saved.Wait(s_patience);
    }

    public void Dispose()
    {
        m_saved.Set();
        // The program ends right after a signal, and another one mustn't make that look like a failure.
        if (HaveCome)
            return;
        foreach (var registration in m_registrations)
            registration.Dispose();
        if (OperatingSystem.IsWindows())
            SystemEvents.SessionEnded -= OnSessionEnded;
    }
}
