using Zorth.Proto;
using Zorth.Tables;

namespace Zorth.Practice;

/// <summary>What the player answered when asked; part of the account.</summary>
public sealed class Opinion
{
    /// <summary>The player has seen the question, whatever came of it.</summary>
    public bool IsSeen;

    public bool IsAnswered;

    /// <summary>How much better other captains are to sail than usual.</summary>
    public float Strength;
}

/// <summary>After some battles it asks how strong the others should be, and the next battles follow the answer.</summary>
public sealed class Surveys : Feature
{
    private const uint Id = 1;
    private const int BattlesBefore = 6;
    private const float Difference = 0.12f;

    private static readonly string[] s_answers = ["SURVEY_CAPTAINS_WEAKER", "SURVEY_CAPTAINS_SAME", "SURVEY_CAPTAINS_STRONGER"];

    private Opinion Opinion => Account.Get<Opinion>();

    protected internal override void Start()
    {
        On<SurveyReply>(Hear);
        On<SurveyDiscarded>(_ => Opinion.IsSeen = true);
        On<SurveyClosed>(_ => Opinion.IsSeen = true);
    }

    protected internal override void EnterHub()
    {
        var me = Account.Get<Profile>();
        // One thing at a time.
        if (Opinion.IsSeen || Account.Get<Lectures>().Current != 0 || me.CasualMatches + me.RankedMatches + me.FreeForAllMatches < BattlesBefore)
            return;
        var texts = CSV.Parse(Server.Files.GetText("localization")!);
        var question = new SurveyQuestion();
        question.question.AddRange(Translate(texts, "SURVEY_CAPTAINS"));
        foreach (var answer in s_answers)
        {
            var option = new SurveyOption();
            option.option.AddRange(Translate(texts, answer));
            question.options.Add(option);
        }
        Send(new Survey { id = Id, questions = { question } });
    }

    /// <summary>A text in all languages: the columns behind id and group.</summary>
    private static IEnumerable<ChatTranslation> Translate(List<string?[]> texts, string id)
    {
        var row = texts.Find(row => row[0] == id) ?? throw new InvalidDataException($"There is no text \"{id}\"");
        for (var i = 2; i < row.Length; i++)
            yield return new ChatTranslation { locale = texts[0][i] ?? "", text = row[i] ?? "" };
    }

    private void Hear(SurveyReply reply)
    {
        if (Opinion.IsAnswered)
        {
            Send(new SurveyAlreadyAnswered());
            return;
        }
        var choice = reply.id == Id && reply.answers.Count == 1 ? Array.IndexOf([1u, 2u, 4u], reply.answers[0]) : -1;
        if (choice >= 0)
            (Opinion.IsSeen, Opinion.IsAnswered, Opinion.Strength) = (true, true, (choice - 1) * Difference);
    }
}
