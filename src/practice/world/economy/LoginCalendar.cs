using Zorth.Proto;
using Zorth.Rules.Tables;
using Type = Zorth.Data.ResourceType.Type;

namespace Zorth.Practice;

/// <summary>Gives the login calendar's rewards, for each day and for a complete week.</summary>
public static class LoginCalendar
{
    private static readonly (Type Type, int Amount)[] s_days =
        [(Type.SC_ITEM, 100), (Type.SC_CREW, 50), (Type.SC_UPGRADE_R2, 5), (Type.HC, 10), (Type.SC_ITEM, 150), (Type.SC_EVOLVE_R2, 2), (Type.HC, 15)];

    /// <param name="day">As <see cref="GameDates"/> counts; weeks begin on Monday.</param>
    public static Reward ForDay(int day, int captainLevel)
    {
        var (type, amount) = s_days[day - GameDates.DayOf(GameDates.StartOfWeek(GameDates.WeekOf(GameDates.StartOfDay(day))))];
        return new Reward { resource = new Resource { type = type, amount = (uint)LevelScaling.Scale(type, amount, captainLevel) } };
    }

    /// <summary>The reward for logging in on all days of a week; every fourth week has a better chest.</summary>
    public static Reward ForWeek(int week) => new() { item_id = BaseItemRow.GetRow<ItemBoxRow>((week & 3) == 3 ? "BOX_RARE" : "BOX_UNCOMMON")!.ID };
}
