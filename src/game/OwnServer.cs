using Zorth.Client.Net;
using Zorth.Client.Startup;
using Zorth.Engine;
using Zorth.Practice;

namespace Zorth.Game;

/// <summary>Connects the game to a practice server in its own process.</summary>
public static class OwnServer
{
    /// <summary>Makes the game of this process play on this server: its address, clock, login and, if it runs in memory, its datagrams. Ends when the server closes.</summary>
    public static void UseHere(this PracticeServer server)
    {
        ServerEnvironment.Use(server.Settings);
        // With the same clock time stands still for both while the machine sleeps.
        GameTime.Provider = server.Clock;
        if (!server.IsLoginInProcess)
            return;
        if (server.Options.InMemory)
            RealtimeConnection.OpenPort = server.MemoryNetwork.Open;
        WebRequest.InProcess = request =>
            request.RequestUri is { } uri && $"{uri.Scheme}://{uri.Authority}" == server.Address ? server.Answer(request.Method.Method, uri.AbsolutePath, ReadBody(request)) : null;
        server.Closed += () =>
        {
            WebRequest.InProcess = null;
            RealtimeConnection.OpenPort = null;
        };
    }

    private static byte[] ReadBody(HttpRequestMessage request)
    {
        using var body = new MemoryStream();
        request.Content?.CopyTo(body, null, default);
        return body.ToArray();
    }
}
