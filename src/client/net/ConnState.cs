/*
 * A connection's condition; Created is zero, so an unset field holds it.
 */
namespace Zorth.Client.Net;

public enum ConnState
{
    Created,
    Connecting,
    Established,
    TimedOut,
    SessionEnded,
}
