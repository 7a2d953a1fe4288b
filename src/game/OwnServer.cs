using Zorth.Client.Net;
using Zorth.Client.Startup;
using Zorth.Engine;
using Zorth.Practice;

namespace Zorth.Game;

/// <summary>Joins the game to a practice server in its own process.</summary>
public static class OwnServer
{
    /// <summary>Points the game of this process at this server, until it closes.</summary>
    public static void UseHere(this PracticeServer server)
    {
        ServerEnvironment.Use(server.Settings);
        // Both stand still together while the machine sleeps.
        GameTime.Provider = server.Clock;
        if (!server.IsLoginInProcess)
            return;
        if (server.Options.InMemory)
            RealtimeConnection.OpenPort = server.Memory.Open;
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
