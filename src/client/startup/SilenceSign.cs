using Zorth.Client.Accounts;
using Zorth.Client.Net;
using Zorth.Engine;

namespace Zorth.Client.Startup;

/// <summary>
/// Tells that the server has gone silent, well before the connection counts as lost. In the harbour nothing can be bought or claimed meanwhile:
/// it would look done and be gone again.
/// </summary>
public sealed class SilenceSign : Behaviour
{
    /// <summary>The server says something several times a second.</summary>
    private const float LongestSilence = 4;

    private SceneObject? m_sign;

    /// <summary>Whether the player waits for the server.</summary>
    public static bool IsShown { get; private set; }

    protected override void OnCreate() => ScreenKeys.BlockWhile(() => IsShown && Account.Current.IsInHarbour);

    protected override void OnUpdate()
    {
        var isSilent = RealtimeConnection.Instance is { IsConnectionEstablished: true, RTC: { TimeSinceLastPacket: > LongestSilence } }
            && Account.Current.IsMapShown && !LoadingScreen.Instance.IsAlive();
        if (isSilent == IsShown)
            return;
        IsShown = isSilent;
        if (m_sign.IsAlive())
            m_sign.Destroy();
        if (!isSilent || Content.Load<SceneObject>(nameof(SilenceSign)) is not { } template)
            return;
        m_sign = template.Copy();
        m_sign.Find("Shade")!.Active = Account.Current.IsInHarbour;
    }

    protected override void OnDestroy()
    {
        IsShown = false;
        if (m_sign.IsAlive())
            m_sign.Destroy();
    }
}
