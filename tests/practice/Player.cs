using System.Net;
using Zorth.Client.Net;
using Zorth.Client.Startup;
using Zorth.Engine;
using Zorth.Game;
using Zorth.Login;
using Zorth.Proto;
using Zorth.Rules.Net;
using ChannelId = Zorth.Proto.Channel.Semantic;
using WebRequest = Zorth.Engine.WebRequest;

namespace Zorth.Practice.Tests;

/// <summary>A client without screens in the harbour of a practice server, in made-up time. Tests of server features begin here.</summary>
public sealed class Player : IDisposable
{
    private readonly HeadlessLoop m_loop = new(frameSeconds: 1 / 60f);
    private readonly bool m_wasThreaded = RealtimeConnection.IsMultiThreaded;

    public Player(string? accountFile = null, NetworkConditions? network = null, bool forDevelopers = false, bool isTaught = false)
    {
        Server = new PracticeServer(new PracticeOptions
        {
            AccountFile = accountFile,
            Clock = m_loop.Time,
            InMemory = true,
            Seed = 1,
            Network = network ?? new NetworkConditions(),
            ForDevelopers = forDevelopers,
            StartsWithTutorial = isTaught,
        });
        Server.UseHere();
        RealtimeConnection.IsMultiThreaded = false;
        m_loop.BeforeFrame += Server.Step;
        Connection = SceneObject.Create("Connection").AddComponent<RealtimeConnection>();
        Trace.Listener = new NonceWatch.Quiet();
        Connection.RTC.OnMessage += (message, _) => Heard.Add(message);
    }

    public PracticeServer Server { get; }

    public Session Session => Server.Realtime.Sessions.Single();

    public RealtimeConnection Connection { get; }

    /// <summary>Every message that the client got.</summary>
    public List<object> Heard { get; } = [];

    /// <summary>Done while the client loads its first map.</summary>
    public Action? BeforeArrival { get; set; }

    /// <summary>Asks the login service as the game does.</summary>
    public static LoginResponse Login(Action<Login.Login>? fill = null)
    {
        var request = new Login.Login { version = "test", protocol_version = ProtocolVersion.V2 };
        fill?.Invoke(request);
        using var answer = WebRequest.Post(ServerEnvironment.LoginServerURL, LoginCipher.Encrypt(Serializer.ToBytes(request), ServerEnvironment.LoginClientKey));
        answer.WaitHere();
        Assert.Null(answer.Error);
        return Serializer.Parse<LoginResponse>(LoginCipher.Decrypt(answer.Body, ServerEnvironment.LoginServerKey));
    }

    /// <summary>Logs in with all data files at hand and sails into the harbour.</summary>
    public Player InHarbour()
    {
        var info = Login(request => request.assets.AddRange(Server.Files.All.Select(f => new Asset { name = f.Name, hash = f.Hash }))).login_info;
        Connection.Connect(info.session_id, info.client_secret, info.server_secret, new IPEndPoint(info.ip, (int)info.port), (int)info.protocol_version, true);
        Get<LoadMap>();
        BeforeArrival?.Invoke();
        Send(new MapReady());
        Assert.True(m_loop.RunUntil(() => Heard.Any(message => message is ShowMap), 10), "The harbour didn't show");
        Run(0.5);
        return this;
    }

    public void Send<T>(T message, ChannelId channel = ChannelId.Control) where T : class => RealtimeConnection.Send(message, channel);

    public void Run(double seconds) => m_loop.Run(seconds);

    /// <summary>Stays in the harbour while the calendar goes on; all that came then is still on the list.</summary>
    public void Skip(TimeSpan time)
    {
        Heard.Clear();
        m_loop.Time.SetAhead(time);
        Run(0.5);
    }

    /// <summary>Stays in the harbour over midnight; all that came then is still on the list.</summary>
    public Proto.Calendar NextDay()
    {
        Skip(TimeSpan.FromDays(1));
        return Heard.OfType<Proto.Calendar>().Last();
    }

    /// <summary>Waits for a message and takes it, and all before it, off the list.</summary>
    public T Get<T>(double seconds = 10) where T : class
    {
        Assert.True(m_loop.RunUntil(() => Heard.Any(m => m is T), seconds), $"No {typeof(T).Name} came; last: {string.Join(", ", Heard.TakeLast(8).Select(m => m.GetType().Name))}");
        var index = Heard.FindIndex(m => m is T);
        var message = (T)Heard[index];
        Heard.RemoveRange(0, index + 1);
        return message;
    }

    /// <summary>Sends a request and waits for its answer.</summary>
    public TAnswer Ask<TAnswer>(object request) where TAnswer : class
    {
        Heard.Clear();
        Connection.RTC.RawSend((ushort)Opcodes.Of(request.GetType()), Serializer.ToBytes(request), ChannelId.Control);
        return Get<TAnswer>();
    }

    public void Dispose()
    {
        Server.Dispose();
        m_loop.Dispose();
        RealtimeConnection.IsMultiThreaded = m_wasThreaded;
    }
}
