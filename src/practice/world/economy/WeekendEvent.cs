using Zorth.Data;

namespace Zorth.Practice;

/// <summary>The event from Friday to Sunday: quests in odd weeks, battles in a mode of its own in even ones.</summary>
/// <param name="Id">The event's id, which is new each week.</param>
/// <param name="Mode">The battle mode's name in map files; null for quests.</param>
public sealed record WeekendEvent(uint Id, DateTimeOffset Start, DateTimeOffset End, string? Mode)
{
    public const int FirstCaptainLevel = 8;
    public const int MaxTickets = 5;
    public const int KeysForVictory = 2;
    public const int KeysForDefeat = 1;

    /// <summary>How many keys a player must spend, in one event or in several, to get the great prize.</summary>
    public const int GreatPrizeKeys = 40;

    public const string GreatPrize = "BOX_EPIC";

    public static readonly TimeSpan TicketInterval = TimeSpan.FromHours(4);

    private const uint FirstId = 1000;
    private static readonly string[] s_modes = ["deathmatch", "point", "flags"];

    /// <summary>The prizes that keys buy, any number of times.</summary>
    public static IReadOnlyList<(int Keys, string Item)> Prizes { get; } = [(5, "STACK_SC_ITEM_200"), (10, "STACK_SC_EVOLVE_R3_5"), (15, "BOX_UNCOMMON"), (25, "BOX_RARE")];

    /// <summary>The tickets and keys that pearls buy in the event's shop.</summary>
    public static IReadOnlyList<(ResourceType.Type Type, int Amount, int Pearls)> Shop { get; } =
        [(ResourceType.Type.SC_EVENT_TICKET, 1, 10), (ResourceType.Type.SC_EVENT_TICKET, 5, 40), (ResourceType.Type.EVENT_TOKEN, 5, 75)];

    /// <summary>Gets the event of the week that a time is in; it may not have started yet.</summary>
    public static WeekendEvent OfWeek(DateTimeOffset time)
    {
        var week = GameDates.WeekOf(time);
        var start = GameDates.StartOfWeek(week).AddDays(4);
        return new WeekendEvent(FirstId + (uint)Math.Max(week, 0), start, start.AddDays(3), (week & 1) == 1 ? null : s_modes[((week / 2 % s_modes.Length) + s_modes.Length) % s_modes.Length]);
    }

    public static bool IsRunning(uint id, DateTimeOffset now) => OfWeek(now) is var weekend && weekend.Id == id && weekend.IsOpenAt(now);

    public bool IsOpenAt(DateTimeOffset time) => time >= Start && time < End;

    /// <summary>Computes how many tickets the player has now, and since when the next one is being waited for.</summary>
    /// <param name="left">How many tickets there were at <paramref name="since"/>.</param>
    public static (int Tickets, DateTimeOffset Since) TicketsAt(int left, DateTimeOffset since, DateTimeOffset now)
    {
        if (left >= MaxTickets)
            return (left, now);
        // The machine's clock was set back: the wait starts again, so that it isn't longer than for one ticket.
        if (now < since)
            return (left, now);
        var gained = (int)Math.Min((now - since) / TicketInterval, MaxTickets - left);
        return left + gained >= MaxTickets ? (MaxTickets, now) : (left + gained, since + gained * TicketInterval);
    }
}
