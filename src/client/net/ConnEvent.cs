/*
 * Names what can happen to a connection; ConnState names its conditions.
 */
namespace Zorth.Client.Net;

public enum ConnEvent
{
    Connect,
    Timeout,
    ReceiveFirst,
    SessionEnded,
}
