/*
 * Tells the player that a quest is complete, by looking up the quest named in the message and
 * queuing a popup with its picture, name and objective.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Items;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Quests;

namespace Zorth.Client.Meta.Quests;

/// <summary>A notification that a quest is complete.</summary>
public sealed class QuestCompletedPopup : NotificationPopup
{
    [Bound] private QuestPicture m_icon = null!;
    [Bound] private TextLocalizer m_name = null!;
    [Bound] private TextLocalizer m_desc = null!;

    [Door("quest-done")]
    public static void Show(QuestComplete message)
    {
        // The popup is made last, so none is created during the tutorial or for an unknown quest.
        if (Account.Current.IsInTutorial || QuestsController.FindQuest(message.quest_id) is not { } quest || Make<QuestCompletedPopup>(nameof(QuestCompletedPopup)) is not { } popup)
            return;
        var row = QuestRules.RowOf(quest.quest_type_id);
        popup.m_icon.Prepare(row);
        popup.m_name.SetTextAndArguments(row.Name);
        // Describes the first objective of the quest's first step, so the row needs at least one
        // step.
        popup.m_desc.SetObjective(QuestRules.ObjectivesOf(QuestRules.StepOf(row.Steps[0]))[0]);
        popup.Enqueue();
    }
}
