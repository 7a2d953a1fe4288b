using Zorth.Net;
using Zorth.Proto;

namespace Zorth.UI;

/// <summary>Opens the surveys that the server sends.</summary>
public sealed class SurveyController : SingletonBehaviour<SurveyController>
{
    protected override void OnStart()
    {
        RealtimeConnection.AddListener<Survey>(OnSurvey);
        RealtimeConnection.AddListener<SurveyAlreadyAnswered>(OnAlreadyAnswered);
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        RealtimeConnection.RemoveListener<Survey>(OnSurvey);
        RealtimeConnection.RemoveListener<SurveyAlreadyAnswered>(OnAlreadyAnswered);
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
