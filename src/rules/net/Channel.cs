/*
 * Numbers, keeps, resends and acknowledges the datagrams of one channel, on top of a Link that
 * encrypts, sends and dispatches them. Outgoing messages take a reliable or an unreliable path,
 * and both end in Transmit; Update has to run again by the time it returns, or late datagrams
 * aren't resent. Receive finds the epoch, decrypts, puts in order or filters, and dispatches; on
 * reliable channels it then applies the other end's acknowledgements. SendState and RecvState hold
 * the position of each direction. Message handlers run inside Receive and may send or close the
 * channel meanwhile.
 */
using System.Numerics;
using Reliability = Zorth.Proto.Channel.Reliability;
using Semantic = Zorth.Proto.Channel.Semantic;

namespace Zorth.Rules.Net;

/// <summary>
/// One of a connection's five channels. Reliable ones number their datagrams, keep them until they are acknowledged and deliver in order;
/// the others stamp them with the frame and deliver them as they come.
/// </summary>
public sealed class Channel
{
    public const uint SeqMask = Sequence.SeqMask;
    public const uint AckMask = Sequence.AckMask;

    /// <summary>
    /// Equals the number of bits in a Window, since bit i there stands for slot i of the arrays.
    /// </summary>
    private const int Slots = 32;
    /// <summary>
    /// Numbers at least this far apart can't be assigned to an epoch, so GetEpoch refuses them and
    /// AllocTimeStamp doesn't send beyond this distance.
    /// </summary>
    private const uint MaxJump = 16384;
    /// <summary>
    /// Lower bound of the first delay in Backoff, which grows fourfold with each resend. A timeout
    /// of 100,000 gives 0.1, 0.4 and 1.6 seconds, then the limit of 3 seconds; a timeout of 20,000
    /// starts from 50,000.
    /// </summary>
    private const long MinResendDelay = 50_000;
    private const long MaxResendDelay = 3_000_000;

    /// <summary>Opcode of datagrams that only acknowledge.</summary>
    private const ushort AckOpcode = 1;

    private readonly Link m_link;
    /// <summary>
    /// Sent reliable datagrams without an acknowledgement, the newest in slot 31. Slot i belongs to
    /// number FullSequence - (31 - i) and is null once acknowledged.
    /// </summary>
    private readonly MessageBuffer?[] m_outgoing = new MessageBuffer?[Slots];
    /// <summary>
    /// Datagrams that came too early. Slot i belongs to number RecvState.FullSequence + 1 + i and
    /// counts only while bit i of RecvState.Window is set; otherwise its content is left over.
    /// </summary>
    private readonly Incoming[] m_incoming = new Incoming[Slots];
    /// <summary>
    /// Reliable messages that found the window full. They get their number and header when they
    /// leave the queue.
    /// </summary>
    private readonly Queue<(ushort Opcode, MessageBuffer Buffer)> m_backlog = new();
    private SeenDatagrams? m_seen;
    private LargeMessage? m_large;
    private LastInstance? m_last;
    /// <summary>
    /// Set when a reliable message arrives and cleared by whatever is transmitted next, so a
    /// separate acknowledgement goes out only if nothing else did.
    /// </summary>
    private bool m_needAck;
    /// <summary>
    /// Set while a sequence update waits in the backlog, so that SendAck doesn't ask for another.
    /// </summary>
    private bool m_updateWaits;
    private bool m_closed;

    internal Channel(Semantic id, Link link)
    {
        Id = id;
        m_link = link;
        Mode = id is Semantic.Control or Semantic.Combat or Semantic.Chat ? Reliability.Reliable : Reliability.Unreliable;
    }

    private struct Incoming
    {
        public byte[]? Data;
        public int Length;
        public Sequence Sequence;
        public uint Epoch;
    }

    /// <summary>The state of the channel in the previous map instance, for datagrams that still come from there.</summary>
    private sealed record LastInstance(State State, uint Counter, SeenDatagrams? Seen);

    public Semantic Id { get; }

    public Reliability Mode { get; }

    internal bool IsReliable => Mode == Reliability.Reliable;

    public State SendState { get; } = new();

    public State RecvState { get; } = new();

    /// <summary>Whether the channel can't send any more after an error; the connection then times out.</summary>
    public bool Broken { get; private set; }

    public int Unconfirmed => IsReliable ? BitOperations.PopCount(SendState.Window) + m_backlog.Count : 0;

    /// <summary>The number of the latest message; one that still waits for room in the window counts too.</summary>
    internal uint Newest => SendState.FullSequence + (uint)m_backlog.Count;

    /// <summary>Whether the other end has received the message with this number and all before it. Always true on a closed channel, so that nobody goes on waiting.</summary>
    internal bool IsConfirmed(uint number)
    {
        if (m_closed)
            return true;
        // Slot 31 - i holds the number i below the newest, so the loop looks at this number and
        // the older ones. With 100 as the newest and 98 asked for, behind is 2 and slots 29 to 0
        // must be empty. A negative value means a number not sent yet, which is unconfirmed; from
        // 32 on the loop has nothing to check, as a number leaves the window only when
        // acknowledged.
        var behind = (int)(SendState.FullSequence - number);
        for (var i = Math.Max(0, behind); i < Slots; i++)
        {
            if (m_outgoing[Slots - 1 - i] != null)
                return false;
        }
        return behind >= 0;
    }

    /// <summary>How long to wait for an acknowledgement, in microseconds.</summary>
    public long RTO => Math.Clamp(m_link.RTT.Timeout, 20_000, 1_000_000);

    /// <summary>How long to wait before the next resend, in microseconds.</summary>
    public static long Backoff(long rto, int resends) =>
        (long)Math.Min(MaxResendDelay, Math.Max(MinResendDelay, rto) * Math.Pow(4, resends));

    /// <summary>Stops all sending. Called when a newer connection replaces this one: its keys must not be used for old messages.</summary>
    internal void Close() => m_closed = true;

    internal void RestartFrames(uint frame)
    {
        if (IsReliable)
            return;
        // The link's counter must already be that of the new instance, hence the minus one. The
        // state is copied before Restart overwrites it, and the seen set moves along, so the new
        // instance begins with an empty one.
        if (m_link.KeepsLastInstance)
            m_last = new LastInstance(new State { LowSequence = RecvState.LowSequence, Epoch = RecvState.Epoch }, m_link.InstanceCounter - 1, m_seen);
        SendState.Restart(frame);
        RecvState.Restart(frame);
        m_seen = null;
    }

    /// <summary>Sends a datagram whose body and length are set. The buffer belongs to the channel from here on.</summary>
    internal void SendMessage(ushort opcode, MessageBuffer buffer)
    {
        if (m_closed)
            return;
        if (IsReliable)
            SendMessageReliable(opcode, buffer);
        else
            SendMessageUnreliable(opcode, buffer);
    }

    private void WriteHeader(ushort opcode, MessageBuffer buffer, Sequence word)
    {
        var layout = m_link.SendLayout;
        // The word is at offset 0 if the layout has no session id; writing one would then hit the
        // same bytes.
        if (layout.Word > 0)
            ClientUtil.WriteUInt32(buffer.Data, 0, m_link.SessionID);
        ClientUtil.WriteUInt32(buffer.Data, layout.Word, word.WireData);
        ClientUtil.WriteUInt16(buffer.Data, layout.Opcode, opcode);
    }

    /// <summary>
    /// The buffer itself is the only record of the number and counter that its datagram was last
    /// sent with.
    /// </summary>
    private Sequence WordOf(MessageBuffer buffer) => new(ClientUtil.ReadUInt32(buffer.Data, m_link.SendLayout.Word));

    private void SetWord(MessageBuffer buffer, Sequence word) => ClientUtil.WriteUInt32(buffer.Data, m_link.SendLayout.Word, word.WireData);

    private void SendMessageReliable(ushort opcode, MessageBuffer buffer)
    {
        // Bit 0 is the oldest slot. While it is unacknowledged, moving the window would lose that
        // datagram, so the message has to wait.
        if ((SendState.Window & 1) != 0)
        {
            Trace.TraceInformation("Failed to allocate new sequence; missing ack for 32 messages before");
            m_backlog.Enqueue((opcode, buffer));
            return;
        }
        var word = AllocSequence();
        WriteHeader(opcode, buffer, word);
        // FirstSentAt stays as it is for the round trip time, while SentAt moves with each resend.
        buffer.FirstSentAt = buffer.SentAt = m_link.RTT.Now;
        m_link.Counters.Add(PacketEvent.Send);
        m_outgoing[Slots - 1] = buffer;
        Transmit(buffer);
    }

    private Sequence AllocSequence()
    {
        // Window and array move down together by one, which frees bit and slot 31 for the new
        // message.
        SendState.Window = SendState.Window >> 1 | 0x80000000;
        Array.Copy(m_outgoing, 1, m_outgoing, 0, Slots - 1);
        m_outgoing[Slots - 1] = null;
        if (SendState.LowSequence == SeqMask)
        {
            SendState.LowSequence = 0;
            SendState.Epoch++;
        }
        else
        {
            SendState.LowSequence++;
        }
        // Its resends continue this counter: if they started again, a nonce would be used twice.
        if (m_outgoing[Slots - 2] is { } newestBefore)
        {
            // SendAck raises the shared counter without touching this buffer, so its own word may
            // lag behind. If it went out with 0 and two bare acknowledgements took 1 and 2, it
            // gets 2 here and its next resend uses 3.
            var old = WordOf(newestBefore);
            old.AckCounter = SendState.AckCounter;
            SetWord(newestBefore, old);
        }
        SendState.AckCounter = 0;
        return new Sequence((int)Id, SendState.LowSequence, 0);
    }

    private void SendMessageUnreliable(ushort opcode, MessageBuffer buffer)
    {
        if (AllocTimeStamp(out var word))
        {
            m_link.Counters.Add(PacketEvent.Send);
            WriteHeader(opcode, buffer, word);
            buffer.SentAt = m_link.RTT.Now;
            Transmit(buffer);
        }
        // Nothing is resent on this path, so the buffer goes back whether or not it was sent.
        m_link.Buffers.Return(buffer);
    }

    private bool AllocTimeStamp(out Sequence word)
    {
        word = default;
        var t = m_link.CurrentFrame;
        var c = SendState.FullSequence;
        if (t < c)
        {
            Trace.TraceInformation("Timestamps must be monotonically growing (new: {0}, old: {1})", t, c);
            return false;
        }
        // The other end has to guess the epoch from the distance between numbers, which fails for
        // larger jumps.
        if (t - c > MaxJump)
        {
            Trace.TraceError("Jump in timestamps too large; heuristic would break (offending: {0}, old: {1})", t, c);
            Broken = true;
            return false;
        }
        // Frame and counter together make the word. A new frame starts afresh; within a frame the
        // counter tells datagrams apart, and once it is used up further messages are refused,
        // because a word would repeat.
        if (t != c)
        {
            SendState.Restart(t);
        }
        else if (SendState.AckCounter == AckMask)
        {
            Trace.TraceError("Too many timestamped messages for frame");
            return false;
        }
        else
        {
            SendState.AckCounter++;
        }
        word = new Sequence((int)Id, SendState.LowSequence, SendState.AckCounter);
        return true;
    }

    private void Transmit(MessageBuffer buffer)
    {
        m_needAck = false;
        m_link.Transmit(this, buffer);
    }

    /// <summary>Resends datagrams whose acknowledgement is late and acknowledges received ones. Returns the time of the next resend.</summary>
    internal long Update()
    {
        if (!IsReliable)
            return Link.Never;
        var next = SendState.Window != 0 ? ResendDue() : Link.Never;
        // Comes after the resends, since one of those clears m_needAck and makes a separate
        // acknowledgement needless.
        if (m_needAck)
            SendAck();
        return next;
    }

    private long ResendDue()
    {
        var now = m_link.RTT.Now;
        var rto = RTO;
        var resent = false;
        var next = Link.Never;
        foreach (var buffer in m_outgoing)
        {
            if (buffer == null)
                continue;
            // Goes from the oldest to the newest. After one resend, others that were already
            // resent have their wait started again instead of following in a burst; those with a
            // Backoff of 0 may still go out in this round.
            if (resent && buffer.Backoff != 0)
            {
                buffer.SentAt = now;
            }
            else if (now - buffer.SentAt > Backoff(rto, buffer.Backoff))
            {
                Resend(buffer, now);
                resent = true;
            }
            // The test above needs more than the delay to have passed, hence the extra
            // microsecond: sent at 1,000 with a delay of 50,000, a datagram is due at 51,001.
            next = Math.Min(next, buffer.SentAt + Backoff(rto, buffer.Backoff) + 1);
        }
        return next;
    }

    private void Resend(MessageBuffer buffer, long now)
    {
        var word = WordOf(buffer);
        var isNewest = word.Number == SendState.LowSequence;
        // Bare acknowledgements use the newest number too, so its counter is kept in SendState;
        // older datagrams go on from the one in their own word. The raised counter also tells
        // Release that the datagram was resent.
        var counter = (isNewest ? SendState.AckCounter : word.AckCounter) + 1;
        if (counter > AckMask)
        {
            Trace.TraceWarning("can't allocate any more resends for this message sequence; connection stuck");
            Broken = true;
            return;
        }
        if (isNewest)
            SendState.AckCounter = counter;
        word.AckCounter = counter;
        SetWord(buffer, word);
        m_link.Counters.Add(PacketEvent.Resend);
        buffer.SentAt = now;
        buffer.Backoff++;
        Transmit(buffer);
    }

    /// <summary>Sends a datagram without a message, only to acknowledge received ones.</summary>
    public void SendAck()
    {
        if (!IsReliable)
        {
            Trace.TraceError("Trying to send acks on unreliable channel {0}", Id);
            return;
        }
        if (m_closed)
            return;
        if (SendState.AckCounter >= 128)
        {
            // A message with a new number resets the counter. While that one waits for room in the window, resends carry the acknowledgements.
            if (!m_updateWaits)
            {
                m_link.SendSequenceUpdate(Id);
                // An empty backlog means that the update went out at once and nothing waits.
                m_updateWaits = m_backlog.Count > 0;
            }
            return;
        }
        SendState.AckCounter++;
        var buffer = m_link.Buffers.Rent();
        // Takes the newest number with a higher counter instead of a number of its own, so it
        // leaves no gap in the order and needs no slot or resend.
        WriteHeader(AckOpcode, buffer, new Sequence((int)Id, SendState.LowSequence, SendState.AckCounter));
        buffer.Length = m_link.SendLayout.Overhead(true);
        buffer.SentAt = m_link.RTT.Now;
        Transmit(buffer);
        m_link.Buffers.Return(buffer);
    }

    /// <summary>Finds out how often a number had wrapped when it was sent; returns false if it is too far from the present one to tell.</summary>
    internal bool GetEpoch(State state, Sequence word, out uint epoch)
    {
        epoch = state.Epoch;
        if (word.Id != (int)Id)
        {
            Trace.TraceError("Channel.GetEpoch called with a sequence number for the wrong sequence");
            return false;
        }
        var n = word.Number;
        var s = state.LowSequence;
        const uint high = SeqMask - MaxJump;
        // The word carries only the low part of the number. Less than MaxJump away, it belongs to
        // the present epoch. Otherwise one of the two must lie just before the wrap and the other
        // just after it: with 5 as the present number, SeqMask - 3 is from the epoch before; with
        // these swapped, 5 is from the next. On false the epoch has no meaning.
        if (n > s)
        {
            if (n - s < MaxJump)
                return true;
            epoch--;
            return n > high && s < MaxJump;
        }
        if (s - n < MaxJump)
            return true;
        epoch++;
        return n < MaxJump && s > high;
    }

    /// <summary>Checks, decrypts and delivers a datagram.</summary>
    internal void Receive(Sequence word, byte[] buffer, int length)
    {
        if (IsReliable)
        {
            // Reliable datagrams also hold AckBase and AckWindow, which are read later, so they
            // need the longer minimum.
            if (length < m_link.RecvLayout.Overhead(true))
            {
                m_link.Drops.Add("cut");
                return;
            }
            if (Decrypt(RecvState, m_link.InstanceCounter, word, buffer, length, out var epoch))
                ReceiveReliable(word, epoch, buffer, length);
            return;
        }
        // Decryption changes the buffer in place, so a second try with the previous instance's
        // state needs a copy made beforehand.
        var spare = m_last == null ? null : m_link.CopyForRetry(buffer.AsSpan(0, length));
        // With a copy at hand the first failure isn't reported, as the second try may succeed.
        // Datagrams of the previous instance go straight to DispatchUnreliable, so they can't move
        // the present RecvState. If that instance had no seen set, they are let through.
        if (Decrypt(RecvState, m_link.InstanceCounter, word, buffer, length, out var frameEpoch, spare == null))
            ReceiveUnreliable(word, frameEpoch, buffer, length);
        else if (spare != null && Decrypt(m_last!.State, m_last.Counter, word, spare, length, out frameEpoch) && m_last.Seen?.Add(word.Number | frameEpoch << 21, word.WireData) != false)
            DispatchUnreliable(word, frameEpoch, spare, length);
    }

    private bool Decrypt(State state, uint instance, Sequence word, byte[] buffer, int length, out uint epoch, bool isLastTry = true)
    {
        if (!GetEpoch(state, word, out epoch))
        {
            if (isLastTry)
            {
                Trace.TraceWarning("packet rejected: failed to compute epoch for {0}:{1}:{2} (RecvState: {3}:{4}:{5})",
                    word.Id, word.AckCounter, word.Number, Id, state.AckCounter, state.LowSequence);
                m_link.Drops.Add("number out of reach");
            }
            return false;
        }
        if (m_link.Decrypt(this, word, epoch, instance, buffer.AsSpan(0, length)))
            return true;
        if (isLastTry)
        {
            Trace.TraceWarning("packet rejected: checksum failed for {0}:{1}:{2}", word.Id, word.AckCounter, word.Number);
            m_link.Drops.Add("wrong check value");
        }
        return false;
    }

    private void ReceiveUnreliable(Sequence word, uint epoch, byte[] buffer, int length)
    {
        var frame = word.Number | epoch << 21;
        m_seen ??= new SeenDatagrams();
        // Several datagrams may share a frame, so the whole word is compared too. This follows
        // decryption, so a datagram with a wrong check value can't enter the set.
        if (!m_seen.Add(frame, word.WireData))
        {
            m_link.Counters.Add(PacketEvent.Stale);
            m_link.Drops.Add("repeated");
            return;
        }
        // RecvState only moves forward here. A late datagram, or a further one of the same frame,
        // counts as stale but is still delivered.
        if (frame > RecvState.FullSequence)
        {
            RecvState.LowSequence = word.Number;
            RecvState.Epoch = epoch;
            m_link.AuthenticCount++;
            m_link.Counters.Add(PacketEvent.Recv);
        }
        else
        {
            m_link.Counters.Add(PacketEvent.Stale);
        }
        DispatchUnreliable(word, epoch, buffer, length);
    }

    private void DispatchUnreliable(Sequence word, uint epoch, byte[] buffer, int length)
    {
        var layout = m_link.RecvLayout;
        m_link.DispatchReceived(this, ClientUtil.ReadUInt16(buffer, layout.Opcode), buffer, layout.Body(false), length - layout.Overhead(false), word.Number | epoch << 21);
    }

    private void ReceiveReliable(Sequence word, uint epoch, byte[] buffer, int length)
    {
        // Read this before delivering: the receiver of a message may send and receive others at once.
        var ackBase = ClientUtil.ReadUInt32(buffer, m_link.RecvLayout.AckBase);
        var ackWindow = ClientUtil.ReadUInt32(buffer, m_link.RecvLayout.AckWindow);
        Acknowledge(word, epoch, buffer, length);
        // Delivering may have closed the channel, and applying acknowledgements could send from
        // the backlog.
        if (!m_closed)
            ProcessRemoteAcks(ackBase, ackWindow);
    }

    private void Acknowledge(Sequence word, uint epoch, byte[] buffer, int length)
    {
        // A bare acknowledgement isn't acknowledged itself, or both ends would go on answering
        // each other.
        if (ClientUtil.ReadUInt16(buffer, m_link.RecvLayout.Opcode) == AckOpcode)
        {
            m_link.Counters.Add(PacketEvent.Ack);
            return;
        }
        // Repeated datagrams are acknowledged as well, since the other end may have missed the
        // first acknowledgement and would keep resending.
        m_needAck = true;
        var r = RecvState.FullSequence;
        var s = word.Number | epoch << 21;
        // With 100 as the last delivered number, 100 is stale, 101 is delivered at once, 103 waits
        // in slot 2, and 133 is beyond the 32 slots and dropped.
        var ahead = (int)(s - r);
        if (ahead <= 0)
        {
            m_link.Counters.Add(PacketEvent.Stale);
        }
        else if (ahead > Slots)
        {
            Trace.TraceWarning("Message {0}:{1} too far in the future.", Id, s);
            m_link.Counters.Add(PacketEvent.FarFuture);
        }
        else if (ahead > 1)
        {
            // A repeat of a waiting datagram fills the same slot again but isn't counted twice.
            if ((RecvState.Window >> (ahead - 1) & 1) == 0)
                m_link.AuthenticCount++;
            RecvState.Window |= 1u << (ahead - 1);
            ref var slot = ref m_incoming[ahead - 1];
            slot.Data ??= new byte[DatagramLayout.LongestDatagram];
            buffer.AsSpan(0, length).CopyTo(slot.Data);
            slot.Length = length;
            slot.Sequence = word;
            slot.Epoch = epoch;
            m_link.Counters.Add(PacketEvent.Future);
        }
        else
        {
            m_link.AuthenticCount++;
            Deliver(word, epoch, buffer, length);
            // The gap is closed, so the waiting ones follow until the next gap. The closed state
            // is checked each time because a handler may change it.
            while (!m_closed && (RecvState.Window & 1) != 0)
                Deliver(m_incoming[0].Sequence, m_incoming[0].Epoch, m_incoming[0].Data!, m_incoming[0].Length);
        }
    }

    /// <summary>Delivers the next datagram in order and moves the waiting ones up in the window.</summary>
    private void Deliver(Sequence word, uint epoch, byte[] buffer, int length)
    {
        // The state advances before the handler runs, so that whatever the handler sends or
        // receives already finds this message counted as received.
        RecvState.Epoch = epoch;
        RecvState.LowSequence = word.Number;
        RecvState.Window >>= 1;
        // The first slot moves to the end to keep its array for later use; overwriting it would
        // leave two slots sharing one array.
        var first = m_incoming[0];
        Array.Copy(m_incoming, 1, m_incoming, 0, Slots - 1);
        m_incoming[Slots - 1] = first;
        m_link.Counters.Add(PacketEvent.Recv);
        var layout = m_link.RecvLayout;
        try
        {
            m_link.DispatchReceived(this, ClientUtil.ReadUInt16(buffer, layout.Opcode), buffer, layout.Body(true), length - layout.Overhead(true), RecvState.FullSequence);
        }
        catch (Exception e)
        {
            // The message already counts as received, so a failing handler doesn't hold up the
            // ones after it.
            m_link.Drops.Add("undecodable", e);
        }
    }

    private void ProcessRemoteAcks(uint ackBase, uint ackWindow)
    {
        // Wraps around if ackBase is the larger one, which the next test catches before the value
        // is used.
        var behind = SendState.FullSequence - ackBase;
        if (SendState.FullSequence < ackBase)
        {
            Trace.TraceError("TODO: Ack from the future; handle ack of speculative burst sends");
            return;
        }
        // At most the last 32 numbers can be open, so an older base has nothing new to say about
        // them.
        if (behind > Slots)
        {
            Trace.TraceInformation("Stale ack; discarding");
            return;
        }
        var now = m_link.RTT.Now;
        if (behind == 0)
        {
            // Everything is acknowledged. Just the newest open datagram may give a round trip
            // time; the older ones were first sent earlier and would give longer ones.
            var isNewest = true;
            for (var i = Slots - 1; i >= 0; i--)
            {
                if (m_outgoing[i] == null)
                    continue;
                Release(i, now, isNewest);
                isNewest = false;
            }
            SendState.Window = 0;
        }
        else
        {
            var d = (int)behind;
            // Slots up to 31 - d lie at or below ackBase, and bit j of ackWindow stands for
            // ackBase + 1 + j. With 100 sent, base 97 and window 2, d is 3: bits 0 to 28 and bit
            // 30 are set, so 98 and 100 stay open. A distance of 32 is separate because C# takes
            // uint shifts modulo 32, and a shift by 32 would leave every bit set.
            var acknowledged = d == Slots ? ackWindow : uint.MaxValue >> d | ackWindow << (Slots - d);
            var open = SendState.Window & ~acknowledged;
            var top = Math.Min(d, Slots - (open == 0 ? 0 : BitOperations.TrailingZeroCount(open)));
            for (var i = Slots - 1; i >= 0; i--)
            {
                if (m_outgoing[i] is not { } buffer)
                    continue;
                // The other end is answering, so what is still open gets a shorter delay: a
                // Backoff of 3 becomes 1, and 1 becomes 0.
                if ((acknowledged >> i & 1) != 0)
                    Release(i, now, true);
                else if (i >= Slots - top)
                    buffer.Backoff = buffer.Backoff >= 2 ? 1 : 0;
            }
            SendState.Window = open;
        }
        // Runs once the window is up to date. Each send moves the window, so bit 0 is tested
        // again; with it set, SendMessageReliable would put the message back at the end of the
        // queue.
        while (m_backlog.Count > 0 && (SendState.Window & 1) == 0)
        {
            var (opcode, buffer) = m_backlog.Dequeue();
            SendMessageReliable(opcode, buffer);
        }
        m_updateWaits &= m_backlog.Count > 0;
    }

    /// <summary>
    /// Leaves the Window bit alone; ProcessRemoteAcks sets the whole window after its loop.
    /// </summary>
    private void Release(int slot, long now, bool isSample)
    {
        var buffer = m_outgoing[slot]!;
        m_outgoing[slot] = null;
        // If a datagram was sent twice, it isn't known which one was acknowledged, so that gives no round trip time.
        if (isSample && WordOf(buffer).AckCounter == 0)
            m_link.RTT.Update(now - buffer.FirstSentAt);
        m_link.Buffers.Return(buffer);
    }

    /// <summary>Adds a segment of a large message, and delivers the message when it is complete.</summary>
    internal void HandleLargePacket(Proto.LargePacket segment, uint fullSequence)
    {
        if (segment.nested_opcodeSpecified)
        {
            // The message in progress is kept and the new header refused.
            if (m_large is { IsOpen: true })
            {
                Trace.TraceError("Got large packet header while processing previous large packet");
                return;
            }
            m_large ??= new LargeMessage();
            // The full length is what this segment holds plus what remains: 1,000 bytes here and
            // 2,500 to come make 3,500. The sum is a long, so it can't overflow an int.
            m_large.Begin((ushort)segment.nested_opcode, (segment.nested_data?.Length ?? 0) + (long)segment.remaining);
        }
        else if (m_large is not { IsOpen: true })
        {
            Trace.TraceError("Got large packet segment without header");
            return;
        }
        // The whole message is dispatched like a single datagram, with the number of the segment
        // that completed it.
        if (m_large.Add(segment.nested_data ?? [], segment.remaining))
            m_link.DispatchReceived(this, m_large.Opcode, m_large.Data, 0, m_large.Length, fullSequence);
    }
}
