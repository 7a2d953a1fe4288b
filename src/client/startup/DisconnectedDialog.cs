/*
 * Shown when a game session has ended. On start it picks the text from the state that
 * AppController holds: a missing map comes first, then a session without a recorded end, which
 * counts as a time-out, then the server's reason. Only the time-out starts a routine that reboots
 * by itself; in the other cases the player has to call for it through Reconnect.
 */
using System.Collections;
using Zorth.Client.Platform;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Client.Startup;

/// <summary>Tells the player why the connection ended, and offers to reconnect. After a time-out the game does so by itself.</summary>
public sealed class DisconnectedDialog : SingletonBehaviour<DisconnectedDialog>
{
    private const int UdpFailureThreshold = 2;

    [Bound] private Picture m_background = null!;
    [Bound] private TextLocalizer m_text = null!;
    [Bound] private SceneObject? m_udpFailureTemplate;
    [Bound] private SceneObject m_forumLink = null!;

    protected override void OnCreate()
    {
        base.OnCreate();
        LoadingTips.Remove();
        LoadingScreen.Remove();
    }

    protected override void OnEnable() => this.TakeKeys();

    protected override void OnUpdate() => ScreenKeys.ClickMain(this, Object);

    protected override void OnStart()
    {
        m_background.Texture = LoadingScreen.LoadTextureFromStreamingAssets("loading/Splash");
        // Hidden first, because only a shutdown may show the link again and the branches below
        // return early.
        m_forumLink.Active = false;
        // Stands before the early returns, so the notice can appear whatever ended the session.
        // With the default threshold of 2, one failure shows nothing and the second does.
        if (AppController.UdpFailure >= StaticData.GetConfigIntOrDefault("UDP_FAILURE_POPUP_THRESHOLD", UdpFailureThreshold) && m_udpFailureTemplate != null)
            ShowNotice(m_udpFailureTemplate);
        if (AppController.Instance is { LacksMap: true })
        {
            m_text.TextID = "MAP_MISSING";
            return;
        }
        if (AppController.Instance?.SessionEnded is not { } ended)
        {
            Analytics.Log("disconnected", ["reason", "TIMEOUT"]);
            m_text.TextID = "SESSION_ENDED_TIMEOUT";
            StartRoutine(RebootSoon());
            return;
        }
        Log.Info($"SessionEnded.reason: {ended.reason}");
        Analytics.Log("disconnected", ["reason", ended.reason.ToString()]);
        switch (ended.reason)
        {
            case SessionEnded.Reason.KICK:
                m_text.TextID = "SESSION_ENDED_KICK";
                break;
            case SessionEnded.Reason.SHUTDOWN:
                m_text.TextID = "SESSION_ENDED_SHUTDOWN";
                m_forumLink.Active = Bootstrap.IsForumLinkEnabled;
                break;
        }
    }

    /// <summary>Shows an alert unless it is open already: it stays through restarts of the game until the player closes it.</summary>
    private static void ShowNotice(SceneObject template)
    {
        // The copy takes the template's name, which is how a later dialog finds it and doesn't
        // open a second one.
        if (Scenes.FindNamed(template.Name) == null)
            template.Copy(name: template.Name).Require<AlertBox>().ShowAlert(() => { });
    }

    private static IEnumerator RebootSoon()
    {
        yield return Wait.Seconds(5);
        AppController.Instance?.Reboot();
    }

    public void Reconnect() => AppController.Instance?.Reboot();

    public void OpenForumLink() => OpenURL.GoToForumsOffline();
}
