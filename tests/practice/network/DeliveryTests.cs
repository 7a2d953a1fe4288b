/*
 * Checks when and in which order the client hands messages to its listeners: around a Self, while
 * messages are deferred, when listeners come and go during a call, and when the main thread lags.
 * xUnit makes a new instance for each test, so m_wire and m_heard start afresh, and Dispose ends
 * the wire. The server sends on one channel, a step of the wire carries the messages over, and the
 * listeners note in m_heard what they get.
 */
using Zorth.Client.Net;
using Zorth.Proto;
using ChannelId = Zorth.Proto.Channel.Semantic;

namespace Zorth.Practice.Tests;

public sealed class DeliveryTests : IDisposable
{
    private readonly Wire m_wire = new Wire().Connected();
    private readonly List<string> m_heard = [];

    public void Dispose() => m_wire.Dispose();

    /// <summary>
    /// The text "self" goes out as a Self and any other as a ForumLink. All use one channel, since
    /// order is kept only within a channel.
    /// </summary>
    private void Send(params string[] texts)
    {
        foreach (var text in texts)
            m_wire.Server!.Send(text == "self" ? new Self() : new ForumLink { url = text }, ChannelId.Control);
    }

    private void Listen()
    {
        m_wire.Client.AddListener<ForumLink>(message => m_heard.Add(message.url));
        m_wire.Client.AddListener<Self>(_ => m_heard.Add("self"));
    }

    [Fact]
    public void SelfOpensTheNextFrame()
    {
        Listen();
        Send("a", "self", "b");
        // A Self ends the dispatch of its step: "a" is heard now, and "self" and "b" wait for the
        // next step though they are already there.
        m_wire.Step();
        Assert.Equal(["a"], m_heard);
        m_wire.Step();
        Assert.Equal(["a", "self", "b"], m_heard);
    }

    [Fact]
    public void DeferredMessagesComeOnceAndInOrder()
    {
        Listen();
        m_wire.Client.DeferMessages = true;
        Send("a", "self", "b", "throw", "c", "defer", "d");
        m_wire.Run(0.1);
        Assert.Empty(m_heard);
        // This listener is added after those of Listen and so runs after them. That is why "throw"
        // and "defer" stand in m_heard before it acts on them.
        m_wire.Client.AddListener<ForumLink>(message =>
        {
            if (message.url == "throw")
                throw new InvalidOperationException();
            // The |= keeps a flag that is already set, where a plain assignment would clear it at
            // the next text.
            m_wire.Client.DeferMessages |= message.url == "defer";
        });
        m_wire.Client.DeferMessages = false;
        Assert.Throws<InvalidOperationException>(() => m_wire.Step());
        // The message whose listener threw counts as delivered: the next step goes on with "c" and
        // does not repeat it.
        Assert.Equal(["a", "self", "b", "throw"], m_heard);
        m_wire.Step();
        // Sent while "d" is still held back, "e" has to queue behind it.
        Send("e");
        m_wire.Run(0.1);
        Assert.Equal(["a", "self", "b", "throw", "c", "defer"], m_heard);
        m_wire.Client.DeferMessages = false;
        m_wire.Run(0.1);
        Assert.Equal(["a", "self", "b", "throw", "c", "defer", "d", "e"], m_heard);
    }

    [Fact]
    public void ListenersMayComeAndGoMeanwhile()
    {
        OnMessageDelegate<ForumLink> first = null!, second = null!;
        OnMessageDelegate<ForumLink> third = _ => m_heard.Add("3");
        OnMessageDelegate<ForumLink> late = _ => m_heard.Add("late");
        first = _ =>
        {
            m_heard.Add("1");
            m_wire.Client.RemoveListener(first);
        };
        second = _ =>
        {
            m_heard.Add("2");
            m_wire.Client.AddListener(late);
        };
        m_wire.Client.AddListener(first);
        m_wire.Client.AddListener(second);
        m_wire.Client.AddListener(third);
        Send("x");
        m_wire.Step();
        // First removes itself without making second be skipped, and late is added during the call
        // and still hears the same message.
        Assert.Equal(["1", "2", "3", "late"], m_heard);
        m_heard.Clear();
        m_wire.Client.RemoveListener(late);
        // Second captures a local, so its target is the closure object. Third uses nothing but
        // this, so its target is the test itself and needs the call below.
        m_wire.Client.RemoveListenersForTarget(second.Target!);
        m_wire.Client.RemoveListenersForTarget(this);
        Send("x");
        m_wire.Step();
        Assert.Empty(m_heard);
    }

    [Fact]
    public void MainThreadThatFallsBehindLosesNothing()
    {
        var heard = 0;
        m_wire.Client.AddListener<ForumLink>(message => Assert.Equal($"{heard++}", message.url));
        m_wire.Client.DeferMessages = true;
        for (var i = 0; i < 3000; i++)
        {
            Send($"{i}");
            if (i % 20 == 0)
                m_wire.StepNetwork();
        }
        // The network goes on while messages are still deferred, so the client must keep what it
        // receives until it may deliver.
        for (var i = 0; i < 500; i++)
            m_wire.StepNetwork();
        m_wire.Client.DeferMessages = false;
        Assert.True(m_wire.RunUntil(() => heard == 3000, 60));
    }
}
