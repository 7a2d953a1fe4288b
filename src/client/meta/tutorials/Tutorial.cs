using System.Collections;
using System.Globalization;
using Zorth.Client.Platform;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Tutorials;

/// <summary>
/// A tutorial in the harbour. For the server it is a quest; what the screen shows for its steps are rows of a table. The screen may be ahead of the
/// server's step, but never behind it.
/// </summary>
public sealed partial class Tutorial
{
    public sealed record Step(int UIStepID, TutorialRow Data);

    /// <summary>Seconds to wait for an element that isn't on the screen yet.</summary>
    private const double MaxWait = 2;

    private readonly TutorialController m_controller;
    private readonly Quest m_quest;
    private readonly List<Step> m_steps;
    private int m_currentUIStep, m_currentPredictedStep, m_currentDepth;

    /// <summary>How many rows to skip at the next advance.</summary>
    private int m_skipQuestCount;
    private bool m_debugComplete;

    internal Tutorial(TutorialController controller, Quest quest)
    {
        (m_controller, m_quest) = (controller, quest);
        m_steps = [.. StaticData.Tutorials.Where(row => row.QuestID == quest.quest_type_id).Select((row, i) => new Step(i, row))];
    }

    public uint QuestId => m_quest.quest_id;

    /// <summary>The tutorial's row in the table of quests.</summary>
    public uint QuestTypeId => m_quest.quest_type_id;

    public bool HasSteps => m_steps.Count > 0;

    /// <summary>The current row.</summary>
    public TutorialRow Row => m_steps[m_currentUIStep].Data;

    /// <summary>Whether a developer has completed the tutorial. The server's next message then ends it.</summary>
    public bool IsDebugCompleted => m_debugComplete;

    public void OnStepComplete() => m_quest.step_index++;

    public void OnQuestComplete()
    {
        m_quest.state = Quest.State.COMPLETE;
        m_controller.Claim(QuestId);
        Log.Info($"Tutorial {m_quest.quest_type_id} complete, caused by {(m_debugComplete ? "debug completion" : "server")}, was at step {m_currentUIStep} ({Row.Name})");
    }

    public void OnTrigger(TutorialRow.Trigger trigger)
    {
        // If the player has already done what the next row asks for, that is skipped.
        var isAhead = IsAction(trigger) && Row.ExitCondition != trigger && m_steps.ElementAtOrDefault(m_currentUIStep + 1)?.Data.ExitCondition == trigger;
        if (isAhead)
            m_skipQuestCount++;
        if (isAhead || Row.ExitCondition == trigger)
            Advance($"trigger {trigger}");
    }

    /// <summary>Whether the trigger is an action of the player that can't be repeated. Others only tell which screen is open.</summary>
    private static bool IsAction(TutorialRow.Trigger trigger) =>
        trigger is TutorialRow.Trigger.START_TRAINING_CREW_LEVEL or TutorialRow.Trigger.FIT_ITEM or TutorialRow.Trigger.SCRAP_ITEM or TutorialRow.Trigger.SKIN_APPLIED;

    private void Advance(string reason)
    {
        var (before, name) = (m_currentUIStep, Row.Name);
        var next = m_currentUIStep + m_skipQuestCount + 1;
        m_skipQuestCount = 0;
        if (next >= m_steps.Count)
        {
            EndTutorial();
            return;
        }
        m_currentUIStep = next;
        m_currentPredictedStep = Predict();
        m_currentDepth = Row.Depth;
        EvaluateStep(reason, before, name);
    }

    /// <summary>The server's step that belongs to the current row.</summary>
    private int Predict()
    {
        if (Row.QuestStepID is { } own)
            return own;
        var last = m_steps.Take(m_currentUIStep).LastOrDefault(step => step.Data.QuestStepID != null);
        return last == null ? 0 : last.Data.QuestStepID!.Value + 1;
    }

    public void EvaluateStep(string reason) => EvaluateStep(reason, m_currentUIStep, Row.Name);

    /// <summary>Shows the row for the current step. If the current row is nested, that is the last row of the same depth before the step's own.</summary>
    private void EvaluateStep(string reason, int before, string? name)
    {
        // Only one tutorial is shown at a time.
        if (!m_controller.IsFront(this))
            return;
        var shown = m_currentUIStep;
        m_currentPredictedStep = Math.Max((int)m_quest.step_index, m_currentPredictedStep);
        for (var i = m_currentUIStep; i < m_steps.Count; i++)
        {
            if (m_steps[i].Data.Depth == m_currentDepth)
                shown = i;
            if (m_steps[i].Data.QuestStepID != m_currentPredictedStep)
                continue;
            m_currentUIStep = shown;
            Log.Info($"Tutorial {m_quest.quest_type_id} step {m_currentUIStep} ({Row.Name}), caused by {reason}, was at step {before} ({name}), step found at depth {m_currentDepth}");
            Activate(m_steps[m_currentUIStep]);
            return;
        }
    }

    /// <summary>
    /// Goes on at the nearest row, preferably an earlier one, that highlights a visible element. False if there is none. Once the quest is complete, only
    /// later rows count.
    /// </summary>
    public bool GoToWhatIsSeen()
    {
        var rows = m_steps.Skip(m_currentUIStep + 1);
        if (m_quest.state != Quest.State.COMPLETE)
            rows = m_steps.Take(m_currentUIStep).Reverse().Concat(rows);
        if (rows.FirstOrDefault(step => !string.IsNullOrEmpty(step.Data.Highlight) && Find(step.Data.Highlight)?.ActiveInScene == true) is not { } seen)
            return false;
        DestroyIconAnimation();
        m_currentUIStep = seen.UIStepID;
        m_currentPredictedStep = Predict();
        Activate(seen);
        return true;
    }

    private void Activate(Step step)
    {
        var row = step.Data;
        m_currentDepth = row.Depth;
        m_controller.Show(row);
        if (!string.IsNullOrEmpty(row.Highlight))
        {
            if (row.Arrow is { } direction)
                CallWhenReady(() => Find(row.Highlight) != null, () => CreateArrowAndHighlight(FindTransform(row.Highlight), direction));
            else
                Log.Error($"Tutorial {m_quest.quest_type_id} step {step.UIStepID} points at something, but from no side");
        }
        if (string.IsNullOrEmpty(row.Run) || Run(step))
            LogStep(step);
    }

    /// <summary>Whether the element that the row highlights isn't on the screen yet.</summary>
    internal bool IsWaiting { get; private set; }

    /// <summary>Calls a function as soon as something is on the screen, since opening one takes several frames. After some time calls it anyway.</summary>
    private void CallWhenReady(Func<bool> isReady, Action then)
    {
        IsWaiting = !isReady();
        if (IsWaiting)
            m_controller.StartRoutine(WaitFor(isReady, then));
        else
            then();
    }

    private IEnumerator WaitFor(Func<bool> isReady, Action then)
    {
        var (step, until) = (m_currentUIStep, GameTime.Time + MaxWait);
        bool IsStillWanted() => step == m_currentUIStep && m_controller.IsFront(this);
        while (IsStillWanted() && !isReady() && GameTime.Time < until)
            yield return null;
        if (!IsStillWanted())
            yield break;
        IsWaiting = false;
        then();
    }

    private static void LogStep(Step step) => Analytics.Log("tutorial_step_enter", new Dictionary<string, string>
    {
        ["tutorial_stage"] = string.Create(CultureInfo.InvariantCulture, $"{step.UIStepID:D2}_{step.Data.Name}"),
        ["tutorial_step_quest_id"] = step.Data.QuestStepID?.ToString(CultureInfo.InvariantCulture) ?? "",
        ["tutorial_step_ui_id"] = step.UIStepID.ToString(CultureInfo.InvariantCulture),
        ["tutorial_id"] = "v4",
    }, true);

    public void EndTutorial()
    {
        DestroyIconAnimation();
        for (var i = m_currentlyActive.Count - 1; i >= 0; i--)
            Highlight(m_currentlyActive[i], false);
        m_controller.RemoveTutorial(QuestId);
    }
}
