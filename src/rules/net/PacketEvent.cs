/*
 * Indexes the array in PacketCounters; MAX sets its length, so must stay last.
 */
namespace Zorth.Rules.Net;

public enum PacketEvent
{
    Send,
    Recv,
    Stale,
    Ack,
    Future,
    FarFuture,
    Resend,
    MAX,
}
