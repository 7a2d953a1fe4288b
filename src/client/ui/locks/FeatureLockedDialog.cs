/*
 * Fills a dialog with the icon, texts and required level of one locked feature. A caller gets the
 * dialog from Create and calls one of the public Prepare methods, which hands back the same
 * instance so that showing it can be chained. These methods differ in their keys and in the source
 * of the level: an unlock bit, a client unlock, a configuration value or the caller. They all end
 * in the private overload that takes a level.
 */
using Zorth.Data;
using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Ui;

/// <summary>Describes a feature that is still locked, and names the captain level that unlocks it.</summary>
public sealed class FeatureLockedDialog : Dialog
{
    /// <summary>
    /// Used for ranked battles when the configuration yields no level of its own.
    /// </summary>
    private const int FirstRankedLevel = 5;

    [Bound] private TextLocalizer m_title = null!;
    [Bound] private TextLocalizer m_reachToUnlock = null!;
    [Bound] private TextLocalizer m_fluff = null!;
    [Bound] private Image m_icon = null!;
    [Bound] private Label m_level = null!;

    public static FeatureLockedDialog Create() => GetInstance<FeatureLockedDialog>(DialogAssets.Require(nameof(FeatureLockedDialog)));

    public FeatureLockedDialog PrepareGuilds() => Prepare("ui/icon_guild", "MI_GUILDS", "MI_UNLOCK_GUILDS_FLUFF", "MI_UNLOCK_GUILDS", Unlock.Bit.GUILDS);

    public FeatureLockedDialog PrepareTalents() => Prepare("talents/weapons", "MT_TALENTS", "MI_UNLOCK_TALENTS_FLUFF", "MI_UNLOCK_TALENTS", Unlock.Bit.TALENTS);

    /// <param name="level">The level of a single event, if it has its own.</param>
    public FeatureLockedDialog PrepareEvents(int? level = null) =>
        Prepare("ui/icon_event", "MT_EVENT", "MI_UNLOCK_EVENTS_FLUFF", "MI_BATTLE_MENU_LOCKED_EVENT", level ?? StaticData.GetUnlockLevel(CaptainRow.ClientUnlock.EVENTS));

    /// <summary>
    /// Takes its level from a configuration key, not from GetUnlockLevel like the others that look
    /// one up.
    /// </summary>
    public FeatureLockedDialog PrepareRanked() =>
        Prepare("leagues/league_1", "MT_RANKED", "MI_RANKED_FLUFF", "MI_BATTLE_MENU_LOCKED_RANKED", StaticData.GetConfigIntOrDefault("INFAMY_ACTIVE_CAPTAIN_LEVEL", FirstRankedLevel));

    public FeatureLockedDialog PrepareCustomBattle() =>
        Prepare("ui/icon_custom_battle", "MB_CUSTOM", "MI_CUSTOM_FLUFF", "MI_BATTLE_MENU_LOCKED_CUSTOM", StaticData.GetUnlockLevel(CaptainRow.ClientUnlock.CUSTOM_BATTLE));

    public FeatureLockedDialog PrepareSeasons() => Prepare("leagues/league_1", "MB_SEASONS", "MI_UNLOCK_SEASONS_FLUFF", "MI_UNLOCK_SEASONS", Unlock.Bit.SEASONS);

    public FeatureLockedDialog PrepareCalendar() => Prepare("quests/quest_calendar", "MT_CALENDAR", "MI_UNLOCK_CALENDAR_FLUFF", "MI_UNLOCK_CALENDAR", Unlock.Bit.CALENDAR);

    public FeatureLockedDialog PrepareDailyQuests() => Prepare("ui/icon_quest", "MT_QUESTS", "MI_UNLOCK_DAILY_QUESTS_FLUFF", "MI_UNLOCK_DAILY_QUESTS", Unlock.Bit.DAILY_QUESTS);

    public FeatureLockedDialog PrepareSkins() => Prepare("skin_icons/skins_hud_icon", "MT_SKINS", "MI_UNLOCK_SKINS_FLUFF", "MI_UNLOCK_SKINS", Unlock.Bit.SKINS);

    /// <summary>
    /// The type of the last argument picks the overload: a bit is turned into its level here and
    /// passed on.
    /// </summary>
    private FeatureLockedDialog Prepare(string icon, string title, string fluff, string unlock, Unlock.Bit bit) => Prepare(icon, title, fluff, unlock, StaticData.GetUnlockLevel(bit));

    /// <summary>
    /// Writes all five bound parts, so preparing the same dialog again replaces what the previous
    /// feature left.
    /// </summary>
    private FeatureLockedDialog Prepare(string icon, string title, string fluff, string unlock, int? level)
    {
        m_title.TextID = title;
        UIUtils.SetSprite(m_icon, icon);
        m_fluff.TextID = fluff;
        m_reachToUnlock.SetTextAndArguments(unlock, level);
        // A null level formats as no text, leaving the label blank instead of showing 0.
        m_level.Text = $"{level}";
        return this;
    }

    public void OkClicked() => Close();
}
