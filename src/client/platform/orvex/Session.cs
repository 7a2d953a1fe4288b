using System.Globalization;
using System.Text.Json;
using System.Text.Json.Nodes;
using Zorth.Engine;

namespace Orvex;

/// <summary>The identity session: one for the app's lifetime.</summary>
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

    /// <summary>The session's clock in seconds.</summary>
    public long GetTime() => GameTime.UtcNow.ToUnixTimeMilliseconds() / 1000;

    /// <summary>What the login service is told of the app and the device.</summary>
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

    /// <summary>The session calls this whenever it needs a fresh identity payload, the first time at once.</summary>
    public void SetAttachRequestedCallback(AttachRequestedCallback callback)
    {
        ThrowIfDisposed();
        m_attachRequested = callback;
        Later(() => m_attachRequested?.Invoke());
    }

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
            // The payload is a secret: only what is wrong with it may be told.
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
