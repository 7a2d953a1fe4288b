namespace Zorth.Net;

public enum ConnState
{
    Created,
    Connecting,
    Established,
    TimedOut,
    SessionEnded,
}
