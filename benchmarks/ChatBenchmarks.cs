/*
 * Measures one frame of the global chat window with few and with many messages in it, once at rest
 * and once while scrolling. Open builds the least of the client that the window needs, without a
 * screen, fills the window through the same method that receives messages and brings its tab to
 * the front. The benchmarks then only step that loop, and Close disposes of it.
 */
using BenchmarkDotNet.Attributes;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Net;
using Zorth.Client.Platform;
using Zorth.Client.Social.Chats;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Net;
using Zorth.Rules.Tables;
using Group = Zorth.Data.Group;

namespace Zorth.Benchmarks;

/// <summary>One frame of an open chat: how much was said there must not matter, and while nothing happens nothing is thrown away.</summary>
public class ChatBenchmarks
{
    private HeadlessLoop m_loop = null!;
    private ZorthScrollRect m_lines = null!;
    /// <summary>
    /// Counts the scrolled frames; 200 make a round, 100 of them by -40 and 100 by 40, so the
    /// offsets cancel out and the list does not drift away.
    /// </summary>
    private int m_frame;

    /// <summary>
    /// If the length does not matter, both values give about the same time.
    /// </summary>
    [Params(100, 10000)]
    public int Messages;

    [GlobalSetup]
    public void Open()
    {
        m_loop = new HeadlessLoop();
        // A name that is not built in gives null instead of an exception.
        static string? Read(string name) => Assets.ReadBuiltIn(name) is { } bytes ? System.Text.Encoding.UTF8.GetString(bytes) : null;
        Localization.Instance.Load("localization", Read, false);
        StaticData.Load(Read);
        RealtimeConnection.IsMultiThreaded = false;
        SceneObject.Create("Connection").AddComponent<RealtimeConnection>();
        // The senders below are 2000 to 2006, so none of the messages carries this client's own
        // id.
        PlayedMap.CurrentMap = new LoadMap { self_client_id = 1001 };
        var canvas = new SceneObject("Canvas", true);
        canvas.AddComponent<Canvas>();
        Engine.Scenes.Add(canvas);
        var chat = Content.Load<SceneObject>("Chats")!.Copy(canvas);
        m_loop.Step(2);
        var room = new GroupAddress(Group.Type.Global, 10);
        var window = chat.GetInChildren<GlobalChatWindow>(true)!;
        window.Group = room;
        for (var i = 0u; i < Messages; i++)
        {
            // Sequence and time both rise with i: of 100 messages the first is 100 s old and the
            // last 1 s.
            window.OnMessageReceived(new GroupMessage
            {
                Group = room.Repr,
                sender = new GroupAddress(Group.Type.Client, 2000 + i % 7).Repr,
                sender_name = "Captain " + i % 7,
                sequence = i + 1,
                timestamp_utc = GameTime.UtcNow.ToUnixTimeSeconds() - Messages + i,
                historical = true,
                chat = new GroupMessage.ChatParams { text = i % 3 == 0 ? "Two more battles and my quest is done. Who comes along, and who watches the parrot meanwhile?" : "Good wind today." },
            });
        }
        ChatUI.Instance!.SelectTab(window.Require<DialogTab>());
        m_lines = window.Object.GetInChildren<ZorthScrollRect>(true)!;
        m_loop.Run(2);
        // An empty list would be quick to step and give fine but meaningless numbers.
        if (m_lines.Content!.Object.Children.Count == 0)
            throw new InvalidOperationException("The chat shows nothing");
    }

    [GlobalCleanup]
    public void Close() => m_loop.Dispose();

    [Benchmark(Baseline = true, Description = "nothing happens")]
    public void Still() => m_loop.Step();

    [Benchmark(Description = "scrolling")]
    public void Scrolling()
    {
        // Up and down again over the last fifty lines.
        m_lines.OffsetContent(new System.Numerics.Vector2(0, m_frame++ % 200 < 100 ? -40 : 40));
        m_loop.Step();
    }
}
