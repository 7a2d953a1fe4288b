/*
 * Keeps the badge equal to the number of unclaimed calendar rewards, by counting them on creation
 * and again whenever the calendar or the captain's level changes.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Ui;

namespace Zorth.Client.Meta.Calendars;

/// <summary>A badge with the number of rewards in the calendar that can be claimed.</summary>
public sealed class CalendarCountBubble : CountBubble
{
    protected override void OnCreate()
    {
        base.OnCreate();
        Refresh();
    }

    protected internal override void RegisterListeners()
    {
        // Removing first keeps a repeated call from leaving Refresh registered twice.
        UnregisterListeners();
        CalendarController.OnChanged.AddListener(Refresh);
        Captain.OnCaptainLevelChanged.AddListener(Refresh);
    }

    protected internal override void UnregisterListeners()
    {
        CalendarController.OnChanged.RemoveListener(Refresh);
        Captain.OnCaptainLevelChanged.RemoveListener(Refresh);
    }

    /// <summary>
    /// A locked calendar counts as 0, whatever rewards it holds.
    /// </summary>
    private void Refresh() => Count = CalendarController.IsUnlocked ? CalendarController.CountUnclaimedRewards() : 0;
}
