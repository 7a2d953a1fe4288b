namespace Zorth.Net;

public enum ConnEvent
{
    Connect,
    Timeout,
    ReceiveFirst,
    SessionEnded,
}
