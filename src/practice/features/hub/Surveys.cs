using Zorth.Proto;

namespace Zorth.Practice;

/// <summary>After some battles it asks how strong the others should be, and the next battles follow the answer.</summary>
public sealed class Surveys : Feature
{
    private const uint Id = 1;
    private const int BattlesBefore = 6;
    private const float Difference = 0.12f;

    private static readonly string[] s_answers = ["SURVEY_CAPTAINS_WEAKER", "SURVEY_CAPTAINS_SAME", "SURVEY_CAPTAINS_STRONGER"];

    private bool m_hasArrived;

    private SurveyState State => Account.Get<SurveyState>();

    protected internal override void Start()
    {
        On<SurveyReply>(Hear);
        On<SurveyDiscarded>(_ => PutOff());
        On<SurveyClosed>(_ => PutOff());
        On<OpenSurvey>(message =>
        {
            if (State.IsAnswered || message.id != Id)
                Send(new SurveyAlreadyAnswered());
            else
                Ask();
        });
    }

    protected internal override void EnterHub()
    {
        var me = Account.Get<ProfileState>();
        // One thing at a time: the first arrival of a session has news enough.
        if (!m_hasArrived)
        {
            m_hasArrived = true;
            return;
        }
        if (State.IsSeen || Account.Get<TutorialState>().Current != 0 || me.CasualMatches + me.RankedMatches + me.FreeForAllMatches < BattlesBefore)
            return;
        Ask();
    }

    /// <summary>Who doesn't answer now finds the question in the post.</summary>
    private void PutOff()
    {
        if (State.IsSeen || State.IsAnswered)
            return;
        State.IsSeen = true;
        var survey = new GroupMessage.SurveyParams { text = "", survey_id = Id };
        survey.translations.AddRange(Get<Inbox>().TranslationsOf("SURVEY_CAPTAINS"));
        Send(Get<Inbox>().AddLetter(Inbox.HarbourMaster, message => message.survey = survey));
    }

    private void Ask()
    {
        var question = new SurveyQuestion();
        question.question.AddRange(Get<Inbox>().TranslationsOf("SURVEY_CAPTAINS"));
        foreach (var answer in s_answers)
        {
            var option = new SurveyOption();
            option.option.AddRange(Get<Inbox>().TranslationsOf(answer));
            question.options.Add(option);
        }
        Send(new Survey { id = Id, questions = { question } });
    }

    private void Hear(SurveyReply reply)
    {
        if (State.IsAnswered)
        {
            Send(new SurveyAlreadyAnswered());
            return;
        }
        var choice = reply.id == Id && reply.answers.Count == 1 ? Array.IndexOf([1u, 2u, 4u], reply.answers[0]) : -1;
        if (choice >= 0)
            (State.IsSeen, State.IsAnswered, State.OpponentStrength) = (true, true, (choice - 1) * Difference);
        Get<Inbox>().RemoveLetters(message => message.survey != null);
    }
}
