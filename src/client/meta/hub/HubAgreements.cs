using Zorth.Client.Social.Friendships;
using Zorth.Client.Startup;
using Zorth.Engine;

namespace Zorth.Client.Meta.Hub;

/// <summary>Asks the player to accept the terms of service, once after the start of the game, and for missing consents at each visit to the harbour.</summary>
public sealed class HubAgreements : Behaviour
{
    private Orvex.TosDialog? m_tosDialog;
    private Orvex.ErasureDialog? m_erasureDialog;
    private Orvex.Consents? m_consents;

    protected override void OnStart()
    {
        if (Bootstrap.Instance is not { Session: { } session } bootstrap)
            return;
        if (!bootstrap.TOSRequested)
            AskForTerms(bootstrap, session);
        m_consents = new Orvex.Consents(session);
        AskForTracking();
    }

    private void AskForTerms(Bootstrap bootstrap, Orvex.Session session)
    {
        var locale = Localization.GetPreferredLocale();
        bootstrap.TOSRequested = true;
        m_tosDialog = new Orvex.TosDialog(session, locale);
        m_tosDialog.Initialize(state =>
        {
            if (state == Orvex.TosDialog.TosState.TosStateAccepted)
                bootstrap.TOSAccepted = true;
            else
                ShowTos();
        }, (code, message) => Log.Warning($"Initializing TOS dialog failed: {code} {message}"));
        m_erasureDialog = new Orvex.ErasureDialog(session, locale);
        m_erasureDialog.Initialize(() => m_erasureDialog.Show(() => { }), (_, _) => { });
    }

    /// <summary>Asks for consents, unless the player has forbidden all tracking on the device.</summary>
    private void AskForTracking()
    {
        void OnStatus(Orvex.TrackingAuthorization.Status status)
        {
            if (status == Orvex.TrackingAuthorization.Status.Authorized)
                ShowGDPRDialog();
        }
        if (!Orvex.TrackingAuthorization.IsAvailable())
            ShowGDPRDialog();
        else if (Orvex.TrackingAuthorization.GetStatus() == Orvex.TrackingAuthorization.Status.NotDetermined)
            new Orvex.TrackingAuthorization().RequestAuthorization(OnStatus);
        else
            OnStatus(Orvex.TrackingAuthorization.GetStatus());
    }

    /// <summary>Shows the terms of service again and again until the player accepts them.</summary>
    public void ShowTos() => m_tosDialog?.Show(state =>
    {
        if (state != Orvex.TosDialog.TosState.TosStateAccepted)
            ShowTos();
        else if (Bootstrap.Instance is { } bootstrap)
            bootstrap.TOSAccepted = true;
    });

    /// <summary>Asks for the consent to personalised adverts, if the player hasn't answered that yet, and tells the social network what it may do.</summary>
    public void ShowGDPRDialog()
    {
        if (Bootstrap.Instance?.Session == null || m_consents is not { } consents)
            return;
        consents.GetConsents(Localization.GetPreferredLocale(), all =>
        {
            if (all.FirstOrDefault(c => c.Id == Orvex.Consents.PersonalisedAds) is { Answer: Orvex.Consents.Answer.NotAnswered } open)
                Doors.Open("consent", (open, consents));
            // An answer to an older version of the question changes nothing.
            if (all.FirstOrDefault(c => c.Id == Orvex.Consents.SocialNetwork) is { Answer: not Orvex.Consents.Answer.Obsolete } consent)
                FaceBookController.LimitDataUse(consent.Answer != Orvex.Consents.Answer.Yes);
            FaceBookController.Network.SetAutomaticEvents(true);
        }, (code, message) => Log.Warning($"Failed to get consents: {code} {message}"));
    }

    protected override void OnPause(bool paused)
    {
        if (!paused && IsOn && (!Orvex.TrackingAuthorization.IsAvailable() || Orvex.TrackingAuthorization.GetStatus() == Orvex.TrackingAuthorization.Status.Authorized))
            ShowGDPRDialog();
    }

    protected override void OnDestroy()
    {
        m_tosDialog?.Dispose();
        m_erasureDialog?.Dispose();
    }
}
