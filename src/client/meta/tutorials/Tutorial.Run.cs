using Zorth.Client.Battle.Sim;
using Zorth.Client.Items;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Rules.Items;

namespace Zorth.Client.Meta.Tutorials;

// The part with the methods that a row of the table can call.
public sealed partial class Tutorial
{
    /// <summary>The methods by the names in the table, each with its number of arguments. Nothing else can be called.</summary>
    private static readonly Dictionary<string, (int Arguments, Action<Tutorial, List<string>> Do)> s_methods = new()
    {
        ["BoxCheck"] = (0, (tutorial, _) => tutorial.BoxCheck()),
        ["HurryIfTraining"] = (0, (_, _) => Doors.Open("hurry-training")),
        ["LoadFittingAnimation"] = (0, (tutorial, _) => tutorial.LoadFittingAnimation()),
        ["DestroyIconAnimation"] = (0, (tutorial, _) => tutorial.DestroyIconAnimation()),
        ["SelectBotConfig"] = (1, (_, arguments) => InstanceController.Instance?.TutorialBotConfiguration = arguments[0]),
        ["AdvanceStep"] = (1, (tutorial, arguments) => tutorial.Advance(arguments[0])),
        ["SendTutorialComplete"] = (0, (tutorial, _) => tutorial.m_controller.Claim(tutorial.QuestId)),
        ["EndTutorial"] = (0, (tutorial, _) => tutorial.EndTutorial()),
        ["DebugComplete"] = (0, (tutorial, _) => tutorial.DebugComplete()),
    };

    private bool Run(Step step)
    {
        var row = step.Data;
        if (!s_methods.TryGetValue(row.Run!, out var method))
        {
            Log.Error($"Tutorial {m_quest.quest_type_id} step {step.UIStepID} tried to run method '{row.Run}' but it could not be found.");
            return false;
        }
        if (method.Arguments != row.RunArguments.Count)
        {
            Log.Error($"Tutorial {m_quest.quest_type_id} step {step.UIStepID} tried to run method '{row.Run}' but it requires {method.Arguments} arguments and {row.RunArguments.Count} were given");
            return false;
        }
        method.Do(this, row.RunArguments);
        return true;
    }

    /// <summary>Opens all boxes that the player has. If there are any, the next row is skipped: it is for players without one.</summary>
    private void BoxCheck()
    {
        if (DialogManager.Instance is not { } dialogs || dialogs.FindDialog(dialog => dialog is BoxOpeningDialog) != null)
            return;
        foreach (var box in InventoryController.Instance?.Items.Values.OfType<InventoryBox>().ToList() ?? [])
        {
            m_skipQuestCount = 1;
            BoxOpeningDialog.Create(box, 1, 1, null).ShowInTurn();
        }
    }

    /// <summary>For developers: completes the tutorial. Only a developers' server does so.</summary>
    public void DebugComplete()
    {
        if (!DeveloperMode.IsOn)
        {
            Log.Warning("Only developers complete tutorials without doing them");
            return;
        }
        m_debugComplete = true;
        m_controller.AskToComplete(QuestId);
    }
}
