/*
 * Polls Bootstrap and the loading screen in each update and turns both into one bar value, while
 * the text changes only with the status.
 */
using Zorth.Engine;

namespace Zorth.Client.Startup;

/// <summary>Shows the progress of start-up in the first quarter of the bar, and that of the scene's load in the rest.</summary>
public sealed class LoadingBar : Behaviour
{
    [Bound] private LoadingScreen m_loadingScreen = null!;
    [Bound] private Progressbar m_progressBar = null!;
    private Bootstrap.State? m_previousStatus;

    protected override void OnUpdate()
    {
        if (Bootstrap.Instance is not { } bootstrap)
            return;
        // A scene progress of 0.9 already counts as full. With start-up done and the scene at
        // 0.45, the bar stands at 0.25 + 0.75 * 0.5 = 0.625.
        m_progressBar.Value = 0.25f * Math.Clamp(bootstrap.Progress, 0, 1) + 0.75f * Math.Clamp(m_loadingScreen.SceneLoadProgress() / 0.9f, 0, 1);
        if (bootstrap.Status == m_previousStatus)
            return;
        m_previousStatus = bootstrap.Status;
        var text = bootstrap.Status switch
        {
            Bootstrap.State.INITIAL or Bootstrap.State.LOADING_DATA => "SPLASH_STATUS_INITIAL",
            Bootstrap.State.LOGGING_GAME => "SPLASH_STATUS_LOGGING_IN",
            Bootstrap.State.CONNECTING_REALTIME => "SPLASH_STATUS_CONNECTING",
            Bootstrap.State.DONE => "SPLASH_STATUS_LOADING_LEVEL",
            >= Bootstrap.State.ERROR => "SPLASH_STATUS_ERROR",
            _ => null,
        };
        // States without a text of their own, such as INIT_ORVEX, keep the previous one.
        if (text != null)
            m_progressBar.Status = Localization.Instance.Get(text)!;
    }
}
