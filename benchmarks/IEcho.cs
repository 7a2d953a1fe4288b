namespace Zorth.Benchmarks;

/// <summary>A client and a server that sends every message back, both reliable and in order.</summary>
internal interface IEcho : IDisposable
{
    int ServerPort { get; }

    /// <summary>Raised on any thread for each message that came back.</summary>
    Action<byte[]>? Returned { get; set; }

    /// <summary>Connects to this port, which is the server's or a relay's.</summary>
    void Connect(int port);

    void Send(byte[] message);
}
