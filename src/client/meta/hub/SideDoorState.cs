/*
 * Chooses the text by m_about, when enabled and when the captain's level changes. Nothing else
 * refreshes it, so the days left and the number of paints can be out of date while the button
 * stays enabled.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Items;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Rules.Items;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Hub;

/// <summary>A short text on a button of the side bar, such as the days until the season ends.</summary>
public sealed class SideDoorState : Behaviour
{
    public enum Subject
    {
        Journey,
        Season,
        Paints,
    }

    [Bound] private Subject m_about;
    [Bound] private TextLocalizer m_state = null!;

    protected override void OnEnable()
    {
        this.Listen(Captain.OnCaptainLevelChanged, Refresh);
        Refresh();
    }

    /// <summary>
    /// StartDate is in days, as an OLE Automation date, but Duration is in hours.
    /// </summary>
    private static DateTime EndOf(SeasonRow row) => DateTime.FromOADate(row.StartDate).AddHours(row.Duration);

    private void Refresh()
    {
        switch (m_about)
        {
            case Subject.Journey:
                // Without a row for the following level, the journey is complete.
                var next = StaticData.Captain.Any(row => row.LevelID == Captain.Level + 1);
                m_state.SetTextAndArguments(next ? "MI_NEXT_AT_LEVEL" : "MI_ALL_DONE", next ? [Captain.Level + 1] : null);
                break;
            case Subject.Season:
                var now = Account.Current.ServerNow.UtcDateTime;
                // The start belongs to the season, the end doesn't.
                var season = StaticData.Seasons.FirstOrDefault(row => DateTime.FromOADate(row.StartDate) <= now && now < EndOf(row));
                // Rounds up: with 49 hours left it shows 3 days, and in the last hours still 1.
                m_state.SetTextAndArguments(season == null ? "MT_SEASON_ENDED" : "MI_DAYS_LEFT", season == null ? null : [(int)Math.Ceiling((EndOf(season) - now).TotalDays)]);
                break;
            case Subject.Paints:
                var owned = InventoryController.Instance?.Items.Values.Count(thing => thing.Context == InventoryItemBase.Skins) ?? 0;
                m_state.SetTextAndArguments("MI_ACHIEVEMENTS_COUNT", owned, StaticData.ShipSkins.Count());
                break;
        }
    }
}
