using Zorth.Client.Net;
using Zorth.Client.Ui;
using Zorth.Proto;

namespace Zorth.Client.Meta.Surveys;

/// <summary>Opens the surveys that the server sends.</summary>
public sealed class SurveyController : SingletonBehaviour<SurveyController>
{
    protected override void OnStart()
    {
        this.Listen<Survey>(OnSurvey);
        this.Listen<SurveyAlreadyAnswered>(OnAlreadyAnswered);
    }

    public static void Answer(SurveyReply reply) => RealtimeConnection.Send(reply);

    /// <summary>For who chose an answer that says the survey is not for them.</summary>
    public static void Discard(uint survey) => RealtimeConnection.Send(new SurveyDiscarded { id = survey });

    /// <summary>Tells how many seconds the player looked at each page, but no answers.</summary>
    public static void Close(uint survey, IEnumerable<uint> seconds)
    {
        var closed = new SurveyClosed { id = survey };
        closed.time_taken.AddRange(seconds);
        RealtimeConnection.Send(closed);
    }

    private void OnSurvey(Survey survey) => SurveyDialog.Create(survey).Show();

    private void OnAlreadyAnswered(SurveyAlreadyAnswered message)
    {
        var dialog = ConfirmationDialog.Create();
        dialog.SetTitle("MT_SURVEY_ALREADY_ANSWERED");
        dialog.SetText("MI_SURVEY_ALREADY_ANSWERED");
        dialog.SetButtonText("MB_OK");
        dialog.SetOkToClose();
        dialog.Show();
    }
}
