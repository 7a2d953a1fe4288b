/*
 * Answers a survey with one single-choice and one multiple-choice question and checks the reply
 * that the dialog gathers. The dialog is kept in m_dialog by the first step, because the checks
 * read its Reply, even after the last question is sent. Each answer is one number whose bits are
 * the chosen options.
 */
using Zorth.Client.Meta.Surveys;
using Zorth.Client.Ui;
using Zorth.Proto;

namespace Zorth.Scenes;

/// <summary>A survey of two questions.</summary>
public sealed class Surveys : GameScene
{
    private const string Options = "SurveyDialog/Options/Viewport/Content/Option ";

    private SurveyDialog m_dialog = null!;

    /// <summary>
    /// The flag several also turns on shuffling, so a multiple-choice question may show its options
    /// in another order.
    /// </summary>
    private static SurveyQuestion Question(string text, bool several, params string[] options)
    {
        var question = new SurveyQuestion { multiple_choice = several, shuffle = several };
        question.question.Add(new ChatTranslation { locale = "en", text = text });
        foreach (var option in options)
        {
            var answer = new Proto.SurveyOption();
            answer.option.Add(new ChatTranslation { locale = "en", text = option });
            question.options.Add(answer);
        }
        return question;
    }

    protected override void Play()
    {
        Then("ask", () =>
        {
            var survey = new Survey { id = 7 };
            survey.questions.Add(Question("Which ship do you like best?", false, "The Defender", "The Speeder", "The Trickster"));
            survey.questions.Add(Question("What do you play for?", true, "The battles", "The ships", "My guild", "The sea"));
            m_dialog = SurveyDialog.Create(survey);
            m_dialog.Show();
        });
        ThenTap("SurveyDialog/Next");
        // Next was tapped with nothing chosen, so no answer may have been added.
        ThenSee("nothing goes on without an answer", () => m_dialog.Reply.answers.Count == 0);
        ThenTap(Options + "2");
        ThenTap("SurveyDialog/Next");
        ThenTap(Options + "0");
        ThenTap(Options + "3");
        ThenTap("SurveyDialog/Submit");
        // Option 2 gives 1 << 2 = 4; options 0 and 3 give 1 + 8 = 9. As the second question is
        // shuffled, this relies on the number in an option's name being its index in the question
        // and not its place on the screen. There is one time per question.
        ThenSee("each option is a bit", () => m_dialog.Reply.answers.SequenceEqual([4u, 9u]) && m_dialog.Reply.time_taken.Count == 2);
        ThenSee("there are thanks", () => Manager.TopMostDialog is ConfirmationDialog);
        ThenTap("ConfirmationDialog/Foot/Ok");
        ThenSee("and that was it", () => !Manager.IsShowingDialog());
    }
}
