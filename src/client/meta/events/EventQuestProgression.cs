using Zorth.Client.Accounts;
using Zorth.Client.Items;
using Zorth.Engine;

namespace Zorth.Client.Meta.Events;

/// <summary>Lists the quests of an event.</summary>
public sealed class EventQuestProgression : Behaviour
{
    [Bound] private SceneObject m_questsRoot = null!;
    [Bound] private EventQuest m_row = null!;
    private TimedEvent? m_event;

    public void Prepare(TimedEvent timedEvent)
    {
        m_event = timedEvent;
        var quests = QuestsController.EventQuests.FindAll(quest => quest.event_id == timedEvent.EventID);
        var rows = m_questsRoot.Children.Where(row => row.IsAlive()).ToList();
        // Existing rows are reused, so that the list keeps its scroll position.
        for (var i = rows.Count; i < quests.Count; i++)
            rows.Add(m_row.Object.Copy(m_questsRoot, $"Quest{i + 1}"));
        foreach (var (i, row) in rows.Index())
        {
            row.Active = i < quests.Count;
            if (row.Active)
                row.Require<EventQuest>().Prepare(quests[i]);
        }
    }

    /// <summary>Claims the reward of one complete quest; false if there is none.</summary>
    public bool ClaimReward()
    {
        if (m_event == null || EventController.FindClaimableQuest(m_event) is not { } quest)
            return false;
        var row = m_questsRoot.GetAllInChildren<EventQuest>().Find(row => row.Quest?.quest_id == quest.quest_id);
        QuestsController.Claim(quest);
        if (row != null && quest.reward.Count > 0)
            RewardDialog.Create(row.RewardObject, quest.reward[0]).Show();
        return true;
    }
}
