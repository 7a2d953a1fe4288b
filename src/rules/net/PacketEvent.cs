namespace Zorth.Net;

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
