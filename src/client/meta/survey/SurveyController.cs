using Zorth.Client.Net;
using Zorth.Client.Ui;
using Zorth.Proto;

namespace Zorth.Client.Meta.Surveys;

/// <summary>Opens surveys that the server sends, and sends the answers.</summary>
public sealed class SurveyController : SingletonBehaviour<SurveyController>
{
    protected override void OnStart()
    {
        this.Listen<Survey>(OnSurvey);
        this.Listen<SurveyAlreadyAnswered>(OnAlreadyAnswered);
    }

    public static void Answer(SurveyReply reply) => RealtimeConnection.Send(reply);

    /// <summary>Tells the server to ignore the player's answers, because one of them excludes the player from the survey.</summary>
    public static void Discard(uint survey) => RealtimeConnection.Send(new SurveyDiscarded { id = survey });

    /// <summary>Tells the server that the player has closed the survey, and after how many seconds on each page, but no answers.</summary>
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
