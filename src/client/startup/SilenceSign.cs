using Zorth.Client.Accounts;
using Zorth.Client.Net;
using Zorth.Engine;

namespace Zorth.Client.Startup;

/// <summary>
/// Shows that the server hasn't answered for some seconds, well before the connection counts as lost. In the harbour nothing can be bought or claimed
/// meanwhile: it would look done and be undone later.
/// </summary>
public sealed class SilenceSign : Behaviour
{
    /// <summary>In seconds. Normally the server sends something several times a second.</summary>
    private const float LongestSilence = 4;

    private SceneObject? m_sign;

    /// <summary>Whether the sign is shown, because the server doesn't answer.</summary>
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
