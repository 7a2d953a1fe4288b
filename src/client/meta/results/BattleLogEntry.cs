/*
 * Fills one reusable row of the battle log from a BattleHistory.Entry. Prepare does the result,
 * map and date itself, then hands over to ShowShip, ShowScore and ShowRewards. Since a row may
 * have shown another battle before, each of them sets the visibility of its optional parts both
 * ways, on and off. The entry is kept in m_data, which OpenBattleInfo reads when the details are
 * wanted.
 */
using System.Globalization;
using Zorth.Client.Items;
using Zorth.Client.Platform;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Tables;
using MatchType = Zorth.Data.MatchType;
using Result = Zorth.Proto.BattleHistory.Entry.Result;

namespace Zorth.Client.Meta.Results;

/// <summary>A row for a past battle. A click opens its details, unless bots took part.</summary>
public sealed class BattleLogEntry : Behaviour
{
    private static readonly Colour s_won = Colour.Parse("#2E8B57"), s_lost = Colour.Parse("#C0402F"), s_even = Colour.Parse("#2C6CA8"), s_ink = Colour.Parse("#4A3018");

    [Bound] private Image m_photo = null!;
    [Bound] private Image m_stamp = null!;
    [Bound] private TextLocalizer m_result = null!;
    [Bound] private TextLocalizer m_map = null!;
    [Bound] private Label m_date = null!;
    [Bound] private Image m_shipIcon = null!;
    [Bound] private TextLocalizer m_shipLevel = null!;
    [Bound] private SceneObject m_shipLevelGroup = null!;
    [Bound] private SceneObject m_killIconBoat = null!;
    [Bound] private SceneObject m_flagIcon = null!;
    [Bound] private Label m_score = null!;
    [Bound] private MultiImage m_battleTypeIcon = null!;
    [Bound] private SceneObject m_infamyGroup = null!;
    [Bound] private Label m_infamyChange = null!;
    [Bound] private SceneObject m_noRewardsLabel = null!;
    [Bound] private SceneObject m_rewards = null!;
    [Bound] private PriceLabel m_gold = null!;
    [Bound] private PriceLabel m_sugar = null!;
    [Bound] private PriceLabel m_pearls = null!;
    [Bound] private PriceLabel m_stars = null!;
    [Bound] private PriceLabel m_keys = null!;
    [Bound] private SceneObject m_moreInfoButton = null!;
    private BattleHistory.Entry? m_data;

    public void Prepare(BattleHistory.Entry entry)
    {
        m_data = entry;
        ShowShip(entry);
        // Every result other than WIN and TIE counts as a loss, here and in the text chosen below.
        var colour = entry.result == Result.WIN ? s_won : entry.result == Result.TIE ? s_even : s_lost;
        m_stamp.Colour = m_result.Text.Colour = colour;
        m_result.TextID = entry.result switch
        {
            Result.WIN => "MT_COMBAT_RESULT_VICTORY",
            Result.TIE => "MT_COMBAT_RESULT_TIE",
            _ => "MT_COMBAT_RESULT_LOSS",
        };
        // An unknown map is logged and shown as MT_ERROR without a photo, so that the rest of the
        // row still gets filled.
        var map = StaticData.Maps.FirstOrDefault(row => row.ID == entry.map_id);
        if (map == null)
            Log.Error($"Map with ID {entry.map_id} not found!");
        m_map.TextID = map?.Name ?? "MT_ERROR";
        m_photo.Sprite = map == null ? null : SceneAssets.GetOrDefault<Sprite>(map.FileName + "_icon");
        // The timestamp is a Windows file time in UTC, counted in steps of 100 nanoseconds from
        // the year 1601, and is turned into local time for display.
        m_date.Text = StringUtils.FormatDateTime(GameTime.ToLocal(DateTime.FromFileTimeUtc(entry.timestamp)).DateTime);
        ShowScore(entry);
        ShowRewards(entry);
        m_moreInfoButton.Active = entry.bots == 0;
    }

    private void ShowShip(BattleHistory.Entry entry)
    {
        // Null both for an entry without a ship and for an id that has no row; either way the icon
        // and level are hidden and keep their old content.
        var ship = entry.ship_idSpecified ? BaseItemRow.GetRow<ShipRow>(entry.ship_id) : null;
        m_shipIcon.Object.Active = m_shipLevelGroup.Active = ship != null;
        if (ship == null)
            return;
        m_shipIcon.Sprite = ShipIcon.LargeIcon(ship);
        m_shipLevel.SetArguments(entry.ship_level);
    }

    private void ShowScore(BattleHistory.Entry entry)
    {
        m_flagIcon.Active = entry.capture_the_flag;
        // At most one of the two icons shows: the flag takes precedence, and the boat needs a kill
        // count that was actually sent.
        m_killIconBoat.Active = !entry.capture_the_flag && entry.killsSpecified;
        // Must also be cleared, since rows are reused.
        m_score.Text = entry.capture_the_flag ? $"{entry.score}" : entry.killsSpecified ? $"{entry.kills}" : "";
    }

    private void ShowRewards(BattleHistory.Entry entry)
    {
        // An entry without a type becomes null, which matches neither CUSTOM, EVENT nor CASUAL.
        // Whether it shows infamy then depends only on whether a change was sent.
        var type = entry.typeSpecified ? entry.type : (MatchType.Type?)null;
        var isCustom = type == MatchType.Type.CUSTOM;
        var isPlain = type == MatchType.Type.CASUAL || !entry.infamy_changeSpecified;
        m_infamyGroup.Active = !isCustom && type != MatchType.Type.EVENT && !isPlain;
        m_battleTypeIcon.Object.Active = !m_infamyGroup.Active;
        // Custom battles use picture 0, events 1 and the rest 2. The icon stands in for the infamy
        // group, so it is seen only when that is hidden.
        m_battleTypeIcon.SetSprite(isCustom ? 0 : type == MatchType.Type.EVENT ? 1 : 2);
        m_noRewardsLabel.Active = isCustom;
        m_rewards.Active = !isCustom;
        m_keys.Object.Active = entry.keysSpecified;
        // The infamy group and the rewards are hidden for a custom battle, so their labels need no
        // values. The visibility of all groups must be set before this return, or a reused row
        // would keep the previous battle's.
        if (isCustom)
            return;
        var change = entry.infamy_change;
        // The three sections format positive, negative and zero: 12 gives +12, -7 gives 7 behind a
        // true minus sign, and 0 stays 0.
        m_infamyChange.Text = change.ToString("+#;\u2212#;0", CultureInfo.InvariantCulture);
        m_infamyChange.Colour = change > 0 ? s_won : change < 0 ? s_lost : s_ink;
        m_gold.Prepare(entry.sc_item, ResourceType.Type.SC_ITEM, overrideColor: true, showIconWhenZero: true);
        m_sugar.Prepare(entry.sc_crew, ResourceType.Type.SC_CREW, overrideColor: true, showIconWhenZero: true);
        m_pearls.Prepare(entry.hc, ResourceType.Type.HC, overrideColor: true, showIconWhenZero: true);
        m_stars.Prepare(entry.victory_tokens, ResourceType.Type.VICTORY_TOKEN, overrideColor: true, showIconWhenZero: true);
        if (entry.keysSpecified)
            m_keys.Prepare(entry.keys, ResourceType.Type.EVENT_TOKEN, overrideColor: true, showIconWhenZero: true);
    }

    public void OpenBattleInfo()
    {
        // The pattern also fails while m_data is null, so a click before Prepare does nothing. The
        // bots condition matches the one that shows the button.
        if (m_data is { bots: 0 } battle)
            BattleInfoDialog.Create(battle.battle_id, battle.rules_flagsSpecified ? battle.rules_flags : null).Show();
    }
}
