/*
 * Fills a fixed number of lines with the player's quests and shows a countdown to the next daily
 * quest. Everything is chosen anew by Prepare when the panel is enabled and whenever the quests
 * change.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Net;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;
using Category = Zorth.Data.QuestCategory.Category;

namespace Zorth.Client.Meta.Quests;

/// <summary>The harbour's panel with some of the player's quests: first those with a reward to claim.</summary>
public sealed class QuestPanel : Behaviour
{
    [Bound] private List<QuestLine> m_lines = [];
    [Bound] private SceneObject m_next = null!;
    [Bound] private CountdownTimer m_countdown = null!;
    [Bound] private SceneObject m_body = null!;

    protected override void OnEnable()
    {
        this.Listen(QuestsController.OnChanged, Prepare);
        this.Listen(QuestsController.OnQuestChanged, _ => Prepare());
        Prepare();
    }

    private void Prepare()
    {
        // Quests beyond the number of lines are left out, so the order given by Choose decides
        // which are seen.
        var shown = Choose().Take(m_lines.Count).ToList();
        for (var i = 0; i < m_lines.Count; i++)
        {
            m_lines[i].Object.Active = i < shown.Count;
            if (i < shown.Count)
                m_lines[i].Prepare(shown[i]);
        }
        // Shown only if the time is known and still ahead. Without a connection the comparison
        // with null is false, which hides the countdown.
        m_next.Active = QuestsController.NextDailyQuestFrame is { } frame && RealtimeConnection.Instance?.SecondsTo(frame) > 0;
        if (m_next.Active)
            m_countdown.TargetFrame = QuestsController.NextDailyQuestFrame!.Value;
        // With neither a quest nor a countdown, the whole body is hidden.
        m_body.Active = shown.Count > 0 || m_next.Active;
    }

    public void OpenBoard()
    {
        if (Doors.Exists("quests"))
            Doors.Open("quests");
    }

    private static IEnumerable<Quest> Choose()
    {
        // Splits the board's quests by whether they can be claimed; a side without quests is
        // simply empty.
        var all = QuestsController.All.Where(QuestsController.IsOnBoard).ToLookup(QuestsController.IsClaimable);
        // The quests of a week have the same objective, so only the next one is shown.
        return all[true].Concat(all[false].DistinctBy(quest => QuestComparer.CategoryOf(quest) is Category.WEEKLY_QUEST or Category.META_QUEST ? 0 : quest.quest_id));
    }
}
