/*
 * Keeps one label in step with TodaysBattles.First: OnEnable ties Refresh to changes of the
 * events, the day and the captain's level, then calls it once to fill the label at the start.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Ui;
using Zorth.Engine;

namespace Zorth.Client.Meta.Queues;

/// <summary>Shows below the harbour's battle button which battle the menu offers first today.</summary>
public sealed class TodaysBattle : Behaviour
{
    [Bound] private TextLocalizer m_name = null!;

    protected override void OnEnable()
    {
        this.Listen(EventController.EventAdded, _ => Refresh());
        this.Listen(EventController.EventUpdated, _ => Refresh());
        this.Listen(EventController.EventRemoved, _ => Refresh());
        this.Listen(Account.Current.OnNewDay, Refresh);
        this.Listen(Captain.OnCaptainLevelChanged, Refresh);
        Refresh();
    }

    /// <summary>
    /// A casual event, or none, gives the general text.
    /// </summary>
    private void Refresh() => m_name.TextID = TodaysBattles.First is { IsCasual: false } e ? e.ClientData.event_name : "MI_TEAM_BATTLE";
}
