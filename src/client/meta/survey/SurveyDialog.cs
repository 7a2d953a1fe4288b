/*
 * Leads through a survey page by page and collects an answer and a time for each page in m_reply.
 * Create prepares the first page; OnNext stores the current page and then builds the next one.
 * OnSubmit stores the last page and sends the answers, or only a discard if a selected option
 * excludes the player. Closing before that ends in SendClosed, which sends the times without the
 * answers.
 */
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;

namespace Zorth.Client.Meta.Surveys;

/// <summary>Shows a survey, with a page for each question. An answer is a number with a bit for each selected option, in the order of the server's message.</summary>
public sealed class SurveyDialog : Dialog
{
    /// <summary>
    /// An answer is a uint, so bit 31 belongs to the last option that fits. Further options are not
    /// shown.
    /// </summary>
    private const int MaxOptions = 32;

    [Bound] private SceneObject m_questionOptionPrefab = null!;
    [Bound] private SceneObject m_questionMultipleOptionPrefab = null!;
    [Bound] private Label m_questionTitle = null!;
    [Bound] private SceneObject m_questionOptionContainer = null!;
    [Bound] private ControlGroup m_nextButton = null!;
    [Bound] private ControlGroup m_submitButton = null!;
    [Bound] private TextLocalizer m_stepText = null!;
    [Bound] private ToggleGroup m_optionGroup = null!;
    private readonly List<SurveyOption> m_optionItems = [];
    private Survey m_survey = new();
    private SurveyReply m_reply = new();
    private DateTimeOffset m_pageStarted;
    private int m_page, m_selectedIndex;
    private bool m_discardAnswer;

    /// <summary>The answers so far.</summary>
    internal SurveyReply Reply => m_reply;

    public static SurveyDialog Create(Survey survey)
    {
        var dialog = GetInstance<SurveyDialog>(DialogAssets.Require(nameof(SurveyDialog)));
        dialog.Prepare(survey);
        return dialog;
    }

    private void Prepare(Survey survey)
    {
        m_survey = survey;
        m_reply = new SurveyReply { id = survey.id };
        m_page = 0;
        m_discardAnswer = false;
        SetClose(SendClosed);
        // Without questions there is no page to prepare, and reading question 0 would throw.
        CloseImmediatelyOnShow = survey.questions.Count == 0;
        if (!CloseImmediatelyOnShow)
            PreparePage(0);
    }

    private void PreparePage(int index)
    {
        m_pageStarted = GameTime.LocalNow;
        m_questionOptionContainer.DestroyChildren();
        m_optionItems.Clear();
        var question = m_survey.questions[index];
        for (var i = 0; i < Math.Min(question.options.Count, MaxOptions); i++)
        {
            var template = question.multiple_choice ? m_questionMultipleOptionPrefab : m_questionOptionPrefab;
            var item = template.CopyDetached("Option " + i).Require<SurveyOption>();
            // The lambdas below run later, when the loop variable has moved on. This copy keeps
            // the option's own number for them.
            var option = i;
            item.Text.SetText(() => Localization.GetLocalisedString(question.options[option].option, "Option " + option));
            item.Toggle.Group = question.multiple_choice ? null : m_optionGroup;
            item.Toggle.Changed.Add(value => Chosen(question, option, value));
            m_optionItems.Add(item);
        }
        // Only a copy is shuffled. m_optionItems must stay in the order of the message, because
        // CollectResponse turns its indexes into bits.
        var shown = m_optionItems.ToArray();
        if (question.shuffle)
            shown.Shuffle();
        foreach (var item in shown)
        {
            item.Object.Active = true;
            item.Object.SetParent(m_questionOptionContainer);
        }
        m_questionTitle.SetText(() => Localization.GetLocalisedString(question.question, "Question text"));
        m_stepText.SetArguments(index + 1, m_survey.questions.Count);
        SetButtonState(false);
    }

    private void Chosen(SurveyQuestion question, int index, bool value)
    {
        if (!question.multiple_choice)
            m_selectedIndex = index;
        SetButtonState(question.multiple_choice ? m_optionItems.Exists(item => item.Toggle.Value) : value);
    }

    private void SetButtonState(bool enabled)
    {
        var isLast = m_page + 1 == m_survey.questions.Count;
        m_submitButton.Object.Active = isLast;
        m_nextButton.Object.Active = !isLast;
        UIUtils.SetInteractable(isLast ? m_submitButton : m_nextButton, enabled);
    }

    /// <summary>
    /// Whole seconds, rounded down: 4.9 gives 4. If the clock was set back, the result is 0 and not
    /// a huge unsigned number.
    /// </summary>
    private uint SecondsOnPage => (uint)Math.Max(0, (GameTime.LocalNow - m_pageStarted).TotalSeconds);

    private void CollectResponse(int page)
    {
        m_reply.time_taken.Add(SecondsOnPage);
        var question = m_survey.questions[page];
        var answer = 0u;
        for (var i = 0; i < m_optionItems.Count; i++)
        {
            if (question.multiple_choice ? !m_optionItems[i].Toggle.Value : i != m_selectedIndex)
                continue;
            // With options 0 and 2 selected, the answer is 1 + 4 = 5; a single choice of option 3
            // gives 8. One excluding option on any page is enough to discard the whole survey in
            // OnSubmit.
            answer |= 1u << i;
            m_discardAnswer |= question.options[i].discard;
        }
        m_reply.answers.Add(answer);
    }

    public void OnNext()
    {
        // This must come first: PreparePage clears the options and restarts the time of the page.
        CollectResponse(m_page);
        // m_page rises before the call because SetButtonState reads it. With three questions, page
        // 2 gives 2 + 1 == 3 and shows the submit button.
        PreparePage(++m_page);
    }

    public void OnSubmit()
    {
        CollectResponse(m_page);
        // Without this, Close would run SendClosed, report the survey as abandoned and add the
        // time of the last page again.
        SetClose(null);
        Close();
        var thanks = ConfirmationDialog.Create();
        thanks.SetTitle("MT_SURVEY_SENT");
        thanks.SetText("MI_SURVEY_THANKS");
        thanks.SetButtonText("MB_OK");
        thanks.SetOkToClose();
        thanks.Show();
        if (m_discardAnswer)
            SurveyController.Discard(m_survey.id);
        else
            SurveyController.Answer(m_reply);
    }

    public void CloseSurvey() => Close();

    /// <summary>Called when the survey is closed before its end.</summary>
    private void SendClosed()
    {
        // Earlier pages have already added their times in CollectResponse, so only the open page
        // is missing.
        m_reply.time_taken.Add(SecondsOnPage);
        SurveyController.Close(m_survey.id, m_reply.time_taken);
    }
}
