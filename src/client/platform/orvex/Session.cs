using System.Globalization;
using System.Text.Json;
using System.Text.Json.Nodes;
using Zorth.Engine;

namespace Orvex;

/// <summary>The session with the identity service. There is one as long as the game runs.</summary>
public sealed class Session(IdentitySessionParameters parameters) : OrvexService
{
    private const string InstallationKey = "orvex.installation";

    public delegate void AttachRequestedCallback();

    private AttachRequestedCallback? m_attachRequested;
    private string m_playerId = "";

    private static string InstallationId
    {
        get
        {
            var id = Preferences.GetString(InstallationKey);
            if (id.Length == 0)
            {
                id = Guid.NewGuid().ToString();
                Preferences.Set(InstallationKey, id);
                Preferences.Save();
            }
            return id;
        }
    }

    /// <summary>The session's time in unix seconds.</summary>
    public long GetTime() => GameTime.UtcNow.ToUnixTimeMilliseconds() / 1000;

    /// <summary>Information about the app and the device for the login service, as JSON.</summary>
    public string GetEnvironment()
    {
        ThrowIfDisposed();
        var app = new JsonObject
        {
            ["appId"] = parameters.ClientId,
            ["version"] = parameters.ClientVersion,
            ["distributionChannel"] = parameters.DistributionChannel,
            ["orvexSdkVersion"] = "1.0",
            ["pexilSdkVersion"] = "1.0",
            ["installationId"] = InstallationId,
        };
        if (parameters.BuildId != null)
            app["buildId"] = parameters.BuildId;
        if (parameters.Definition != null)
            app["definition"] = parameters.Definition;
        var device = new JsonObject
        {
            ["deviceType"] = Device.Model,
            ["os"] = Device.OperatingSystem.Split(' ')[0],
            ["osVersion"] = Device.OperatingSystem,
            ["id"] = InstallationId,
            ["utcOffset"] = (int)GameTime.LocalNow.Offset.TotalSeconds,
            ["locale"] = parameters.Locale ?? CultureInfo.InstalledUICulture.Name,
        };
        return new JsonObject { ["app"] = app, ["device"] = device }.ToJsonString();
    }

    /// <summary>Sets what is called when the session needs a token, which <see cref="Attach"/> then gives it. The first call comes at once.</summary>
    public void SetAttachRequestedCallback(AttachRequestedCallback callback)
    {
        ThrowIfDisposed();
        m_attachRequested = callback;
        Later(() => m_attachRequested?.Invoke());
    }

    /// <summary>Gives the session its token.</summary>
    /// <param name="payload">A JSON text from the login service. It is secret.</param>
    public void Attach(string payload)
    {
        ThrowIfDisposed();
        if (m_attachRequested == null)
            throw new InvalidOperationException("Call SetAttachRequestedCallback() before Attach()!");
        try
        {
            using var json = JsonDocument.Parse(payload);
            if (json.RootElement.GetProperty("accessToken").GetString() is not { Length: > 0 })
                throw new FormatException("there is no access token");
            m_playerId = InstallationId;
        }
        catch (Exception e) when (e is JsonException or KeyNotFoundException or InvalidOperationException or FormatException)
        {
            // The payload is secret: it must not be part of the message.
            throw new InvalidOperationException(string.Format(CultureInfo.InvariantCulture, "Failed to Attach() the given payload: {0}", e.GetType().Name));
        }
    }

    public IdentityPlayer GetCurrentPlayer()
    {
        ThrowIfDisposed();
        return new IdentityPlayer(m_playerId, []);
    }

    public override void Dispose()
    {
        m_attachRequested = null;
        base.Dispose();
    }
}
