using Zorth.Client.Accounts;
using Zorth.Client.Startup;
using Zorth.Engine;
using Zorth.Proto;

namespace Zorth.Client.Meta.Queues;

/// <summary>
/// Decides which events the battle menu offers today. A special one replaces the regular ones. Of these the free-for-all replaces the casual
/// battle on its days.
/// </summary>
internal static class TodaysBattles
{
    /// <summary>The events in the menu, in the reverse order.</summary>
    private static IEnumerable<TimedEvent> Listed => EventController.Instance is { } known ? known.Events.Values.Where(IsListed).OrderBy(e => e.EventID) : [];

    private static bool IsSpecialOn => Listed.Any(IsSpecialOpen);

    private static bool IsFreeForAllOn => Listed.LastOrDefault(e => e.IsFFA) is { IsUnlocked: true } && Bootstrap.Instance is { FFA: { Enabled: true } days }
        && days.DaysOfWeek.Contains((int)GameTime.LocalNow.DayOfWeek);

    /// <summary>The event that the menu shows first; null if there is none.</summary>
    public static TimedEvent? First => Listed.LastOrDefault(IsSpecialOpen) ?? Listed.LastOrDefault(e => e.IsRegular && IsOffered(e));

    private static bool IsSpecialOpen(TimedEvent e) => e is { IsRegular: false, IsUnlocked: true, State: EventState.State.ACTIVE };

    /// <summary>Whether the menu has an entry for the event, which may be hidden.</summary>
    public static bool IsListed(TimedEvent e) => !e.ClientData.show_in_battle_menuSpecified || e.ClientData.show_in_battle_menu;

    /// <summary>Whether the event's entry is shown today.</summary>
    public static bool IsOffered(TimedEvent e) => !e.IsRegular || !IsSpecialOn && e.IsFFA == IsFreeForAllOn;
}
