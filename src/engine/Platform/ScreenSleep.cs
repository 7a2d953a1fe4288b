using System.Diagnostics;
using System.Net.Sockets;
using System.Runtime.InteropServices;
using System.Text;

namespace Zorth.Engine;

/// <summary>Keeps the system from switching off the screen while the player uses a gamepad or only watches, which it doesn't count as activity.</summary>
public static partial class ScreenSleep
{
    private static int s_holders;
    private static IDisposable? s_hold;

    /// <summary>Keeps the screen on until the result is disposed of. Does nothing without a window.</summary>
    public static IDisposable Prevent()
    {
        if (s_holders++ == 0 && Device.HasPicture)
            s_hold = Hold();
        return new Holder();
    }

    private static IDisposable? Hold() =>
        OperatingSystem.IsWindows() ? new ThreadHold()
        : OperatingSystem.IsMacOS() ? new ProgramHold()
        : BusPath(Environment.GetEnvironmentVariable("DBUS_SESSION_BUS_ADDRESS")) is { } path ? new BusHold(path)
        : null;

    private sealed class Holder : IDisposable
    {
        private bool m_done;

        public void Dispose()
        {
            if (m_done)
                return;
            m_done = true;
            if (--s_holders > 0)
                return;
            s_hold?.Dispose();
            s_hold = null;
        }
    }

    private sealed partial class ThreadHold : IDisposable
    {
        private const uint Continuous = 0x80000000, System = 1, Display = 2;

        public ThreadHold() => _ = SetThreadExecutionState(Continuous | System | Display);

        public void Dispose() => _ = SetThreadExecutionState(Continuous);

        [LibraryImport("kernel32.dll")]
        private static partial uint SetThreadExecutionState(uint state);
    }

    private sealed class ProgramHold : IDisposable
    {
        private readonly Process? m_program = Process.Start("caffeinate", ["-d", "-w", $"{Environment.ProcessId}"]);

        public void Dispose()
        {
            m_program?.Kill();
            m_program?.Dispose();
        }
    }

    /// <summary>Finds the socket of the desktop's message bus in its list of addresses; the names of abstract sockets begin with a zero character.</summary>
    private static string? BusPath(string? addresses)
    {
        foreach (var part in (addresses ?? "").Split(';').Where(a => a.StartsWith("unix:", StringComparison.Ordinal)).SelectMany(a => a["unix:".Length..].Split(',')))
        {
            if (part.StartsWith("path=", StringComparison.Ordinal))
                return Uri.UnescapeDataString(part["path=".Length..]);
            if (part.StartsWith("abstract=", StringComparison.Ordinal))
                return '\0' + Uri.UnescapeDataString(part["abstract=".Length..]);
        }
        return null;
    }

    /// <summary>Asks the desktop's message bus to keep the screen on. That ends with the connection, so also after a crash.</summary>
    private sealed class BusHold : IDisposable
    {
        private readonly Socket m_bus = new(AddressFamily.Unix, SocketType.Stream, ProtocolType.Unspecified);

        public BusHold(string path) => Task.Run(() =>
        {
            try
            {
                m_bus.Connect(new UnixDomainSocketEndPoint(path));
                // The answers needn't be awaited: the bus handles one request after the other.
                m_bus.Send("\0AUTH EXTERNAL\r\nDATA\r\nBEGIN\r\n"u8);
                m_bus.Send(Call(1, "org.freedesktop.DBus", "Hello"));
                m_bus.Send(Call(2, "org.freedesktop.ScreenSaver", "Inhibit", AppDomain.CurrentDomain.FriendlyName, "A battle is on"));
            }
            catch (Exception e) when (e is SocketException or ObjectDisposedException)
            {
                Log.Warning($"The screen may go dark: {e.Message}");
            }
        });

        public void Dispose() => m_bus.Dispose();

        private static byte[] Call(uint serial, string service, string method, params string[] arguments)
        {
            var body = new Body();
            foreach (var argument in arguments)
                body.Add(argument);
            var fields = new Body();
            fields.Add(1, 'o', '/' + service.Replace('.', '/'));
            fields.Add(2, 's', service);
            fields.Add(3, 's', method);
            fields.Add(6, 's', service);
            if (arguments.Length > 0)
                fields.Add(8, 'g', new string('s', arguments.Length));
            var message = new Body();
            message.Add([(byte)'l', 1, 0, 1]);
            message.Add(body.Length);
            message.Add(serial);
            message.Add(fields.Length);
            message.Add(fields.Bytes);
            message.Align(8);
            message.Add(body.Bytes);
            return message.Bytes;
        }

        /// <summary>Builds a message in the format of the bus, in which each value is aligned to a multiple of its size.</summary>
        private sealed class Body
        {
            private readonly List<byte> m_bytes = [];

            public byte[] Bytes => [.. m_bytes];

            public uint Length => (uint)m_bytes.Count;

            public void Align(int to)
            {
                while (m_bytes.Count % to != 0)
                    m_bytes.Add(0);
            }

            public void Add(byte[] bytes) => m_bytes.AddRange(bytes);

            public void Add(uint number)
            {
                Align(4);
                m_bytes.AddRange(BitConverter.GetBytes(number));
            }

            public void Add(string text)
            {
                Add((uint)Encoding.UTF8.GetByteCount(text));
                m_bytes.AddRange([.. Encoding.UTF8.GetBytes(text), 0]);
            }

            public void Add(byte field, char type, string text)
            {
                Align(8);
                m_bytes.AddRange([field, 1, (byte)type, 0]);
                if (type == 'g')
                    m_bytes.AddRange([(byte)text.Length, .. Encoding.UTF8.GetBytes(text), 0]);
                else
                    Add(text);
            }
        }
    }
}
