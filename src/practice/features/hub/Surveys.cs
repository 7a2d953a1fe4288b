using Zorth.Proto;

namespace Zorth.Practice;

/// <summary>Asks the player after some battles how strong opponents should be, and stores the answer, by which the next battles choose them.</summary>
[HubOrder(HubStep.Surveys)]
public sealed class Surveys : Feature
{
    private const uint Id = 1;
    private const int MinBattles = 6;
    /// <summary>By how much an answer changes <see cref="SurveyState.OpponentStrength"/>.</summary>
    private const float StrengthStep = 0.12f;

    private static readonly string[] s_answers = ["SURVEY_CAPTAINS_WEAKER", "SURVEY_CAPTAINS_SAME", "SURVEY_CAPTAINS_STRONGER"];

    private bool m_hasArrived;

    private SurveyState State => Account.Get<SurveyState>();

    protected internal override void Start()
    {
        On<SurveyReply>(SaveAnswer);
        On<SurveyDiscarded>(_ => Postpone());
        On<SurveyClosed>(_ => Postpone());
        On<OpenSurvey>(message =>
        {
            if (State.IsAnswered || message.id != Id)
                Send(new SurveyAlreadyAnswered());
            else
                SendSurvey();
        });
    }

    protected internal override void EnterHub()
    {
        var me = Account.Get<ProfileState>();
        // Not when the session starts, since the harbour then shows other news.
        if (!m_hasArrived)
        {
            m_hasArrived = true;
            return;
        }
        if (State.IsSeen || Account.Get<TutorialState>().Current != 0 || me.CasualMatches + me.RankedMatches + me.FreeForAllMatches < MinBattles)
            return;
        SendSurvey();
    }

    /// <summary>Puts the survey into the inbox of a player who doesn't answer now.</summary>
    private void Postpone()
    {
        if (State.IsSeen || State.IsAnswered)
            return;
        State.IsSeen = true;
        var survey = new GroupMessage.SurveyParams { text = "", survey_id = Id };
        survey.translations.AddRange(Get<Inbox>().TranslationsOf("SURVEY_CAPTAINS"));
        Send(Get<Inbox>().AddLetter(Inbox.HarbourMasterTextId, message => message.survey = survey));
    }

    private void SendSurvey()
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

    private void SaveAnswer(SurveyReply reply)
    {
        if (State.IsAnswered)
        {
            Send(new SurveyAlreadyAnswered());
            return;
        }
        // Each answer is a bit.
        var choice = reply.id == Id && reply.answers.Count == 1 ? Array.IndexOf([1u, 2u, 4u], reply.answers[0]) : -1;
        if (choice >= 0)
            (State.IsSeen, State.IsAnswered, State.OpponentStrength) = (true, true, (choice - 1) * StrengthStep);
        Get<Inbox>().RemoveLetters(message => message.survey != null);
    }
}
