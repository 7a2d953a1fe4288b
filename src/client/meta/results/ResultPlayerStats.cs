/*
 * Fills a player's row in a results table, from two sources. One Init takes the live ArenaResult,
 * the other a stored BattleInfo.Participant; both reduce their data to a Line, and Fill alone
 * writes that to the screen. The rules decide which parts show: whether there is a ship, what
 * counts as score, and whether infamy matters. Fill also keeps the user id and report context,
 * which Clicked passes on to the profile.
 */
using System.Globalization;
using Zorth.Client.Accounts;
using Zorth.Client.Audio;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Items;
using Zorth.Client.Platform;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Match;
using Zorth.Rules.Tables;
using Location = Zorth.Data.ArenaRules.Reward.DisplayLocation;
using Match = Zorth.Data.MatchType.Type;

namespace Zorth.Client.Meta.Results;

/// <summary>A row for a player in the results of a battle.</summary>
public sealed class ResultPlayerStats : Behaviour
{
    /// <summary>The highest user id of a person; above it are bots.</summary>
    public const uint LastPerson = 1_000_000_000;

    private const int LoadoutSlots = 8;
    private const float SlotSize = 42;
    /// <summary>
    /// Added to the ship's OffsetMin.X when the captain part takes its place: a ship at 10 puts the
    /// captain part at 36.
    /// </summary>
    private const float MarginWithoutShip = 26;

    [Bound] private SceneObject m_ship = null!;

    /// <summary>What stands beside the ship.</summary>
    [Bound] private SceneObject m_captain = null!;
    [Bound] private Label m_name = null!;
    [Bound] private Label m_guildTag = null!;
    [Bound] private Image m_shipIcon = null!;
    [Bound] private TextLocalizer m_shipLevel = null!;
    [Bound] private Image m_flag = null!;
    [Bound] private SceneObject m_killed = null!;
    [Bound] private SceneObject? m_playerHighlight;
    [Bound] private List<Image> m_backgrounds = [];
    [Bound] private Image m_border = null!;

    /// <summary>The row's background: for rows in the middle, for the first one and for the last.</summary>
    [Bound] private List<Sprite> m_borders = [];
    [Bound] private ResultColumns m_columns = null!;
    [Bound] private Label m_damage = null!;
    [Bound] private Label m_score = null!;
    [Bound] private Label m_infamy = null!;
    [Bound] private SceneObject m_infamyIcon = null!;
    [Bound] private PriceLabel m_stars = null!;
    [Bound] private SceneObject m_healingGroup = null!;
    [Bound] private Label m_heal = null!;
    [Bound] private Image m_fleetIcon = null!;
    [Bound] private SceneObject m_loadout = null!;
    [Bound] private List<Sprite> m_fleetIcons = [];
    [Bound] private SceneObject m_infamyChangeGroup = null!;
    [Bound] private Label m_infamyChangeText = null!;
    [Bound] private SceneObject m_shipAndInfamyGroup = null!;
    private uint m_userID;
    private ReportContext? m_reportContext;

    /// <summary>What the row shows, whether the battle is just over or a past one.</summary>
    private sealed record Line(uint User, string Name, string GuildTag, uint Ship, uint ShipLevel, uint Country, bool IsOwn)
    {
        public uint Damage, Healing, Score;
        public bool Sunk;
        /// <summary>
        /// Null Infamy means that none was sent, and null Fleet that the player had none to show.
        /// Fleet numbers start at 1.
        /// </summary>
        public uint? Infamy, Fleet;
        public int? InfamyChange;
        public (int Amount, ResourceType.Type Type) Reward;
        public uint? Tier;
        public List<uint> Items = [];
    }

    /// <summary>
    /// For the battle just over. The result holds only what happened in it, so name, guild, ship
    /// and country come from the player known to PlayedMap.
    /// </summary>
    public void Init(ArenaResult.Player result, bool isPlayerTeam, int index, int count, IReadOnlyList<Item>? items, ReportContext? context, ArenaRules? rules)
    {
        // A player whom PlayedMap doesn't know gets a bare record, so the row can still be filled.
        // Only the own name can be supplied then; others stay empty.
        var player = PlayedMap.GetPlayer(result.user_id) ?? new ArenaInfo.Player { user_id = result.user_id, name = result.user_id == PlayedMap.PlayerID ? PlayerName.Name : "" };
        var reward = ((int)result.tokens, ResourceType.Type.VICTORY_TOKEN);
        foreach (var type in rules.Rewards().Where(r => r.display_location == Location.TOP_BAR))
        {
            // There is no break, so the last TOP_BAR reward that the player has won replaces
            // earlier ones. The tokens remain if none was won.
            if (result.rewards.Find(r => r.resource_id == type.resource) is { } won)
                reward = ((int)won.amount, type.resource);
        }
        // Both infamy values are cast to int before the subtraction, since unsigned numbers would
        // wrap: from 120 to 100 must give -20. The change stays null unless both were sent. Health
        // below 1 counts as sunk only where ships don't respawn.
        Fill(new Line(result.user_id, player.name, player.guild_tag ?? "", player.ship, player.ship_level, player.country, result.user_id == PlayedMap.PreferredPlayerToObserve)
        {
            Damage = result.damage_done,
            Healing = result.healing_done,
            Score = Score(rules, result.capture_points, result.score, result.kills),
            Sunk = result.health < 1 && !rules.Respawns(),
            Infamy = result.old_infamySpecified ? result.old_infamy : null,
            InfamyChange = result is { old_infamySpecified: true, new_infamySpecified: true } ? (int)result.new_infamy - (int)result.old_infamy : null,
            Reward = reward,
            Fleet = player.fleet_idSpecified ? player.fleet_id : null,
            Tier = rules.MatchType() == Match.CUSTOM || rules.InfamyProgression() ? player.border : null,
            Items = items?.Select(item => item.type).ToList() ?? [],
        }, index, count, context, rules);
    }

    /// <summary>
    /// For a past battle. The participant brings its own name and ship, and its infamy change is
    /// already computed. Keys, if sent, are shown instead of tokens. Outside of custom battles, a
    /// tier also needs the infamy to have been sent.
    /// </summary>
    public void Init(BattleInfo.Participant participant, bool isPlayerTeam, int index, int count, IReadOnlyList<uint> items, ReportContext? context, ArenaRules? rules)
    {
        // Only logged; the row is filled all the same, and Clicked will pass the null context on.
        if (context == null)
            Log.Warning("ResultPlayerStats.Init with no context");
        Fill(new Line(participant.user_id, participant.user_name, participant.guild_tag ?? "", participant.ship_id, participant.ship_level, participant.geo, participant.user_id == PlayedMap.PlayerID)
        {
            Damage = participant.damage,
            Healing = participant.healing,
            Score = Score(rules, participant.capture_points, participant.score, participant.kills),
            Sunk = participant.died && !rules.Respawns(),
            Infamy = participant.infamySpecified ? participant.infamy : null,
            InfamyChange = participant.infamy_changeSpecified ? participant.infamy_change : null,
            Reward = participant.keysSpecified ? ((int)participant.keys, ResourceType.Type.SC_BATTLE_COIN) : ((int)participant.tokens, ResourceType.Type.VICTORY_TOKEN),
            Fleet = participant.fleet_idSpecified ? participant.fleet_id : null,
            Tier = participant.league_tierSpecified && (rules.MatchType() == Match.CUSTOM || rules.InfamyProgression() && participant.infamySpecified) ? participant.league_tier : null,
            Items = [.. items],
        }, index, count, context, rules);
    }

    /// <summary>
    /// Picks the one number that fits the mode. The cases agree with ResultColumns.Prepare, which
    /// shows the captures, flags or kills column by the same guessed mode, so change both together.
    /// </summary>
    private static uint Score(ArenaRules? rules, uint captured, uint score, uint kills) => rules.GuessGameMode() switch
    {
        ArenaRulesExtensions.GameMode.POINT_CONTROL => captured,
        ArenaRulesExtensions.GameMode.CAPTURE_THE_FLAG => score,
        _ => kills,
    };

    private void Fill(Line line, int index, int count, ReportContext? context, ArenaRules? rules)
    {
        (m_userID, m_reportContext) = (line.User, context);
        m_name.Text = line.Name;
        if (line.IsOwn)
            m_name.Colour = ZorthColors.player;
        m_playerHighlight?.Active = line.IsOwn;
        m_guildTag.Text = line.GuildTag.Length == 0 ? "" : $"[{line.GuildTag}]";
        m_guildTag.Object.Active = line.GuildTag.Length > 0;

        // With ship select there is no single ship to show for the battle, so icon, level and
        // loadout are hidden and the captain part moves over.
        var hasShip = !rules.ShipSelect();
        m_shipIcon.Object.Active = m_shipLevel.Object.Active = hasShip;
        if (hasShip)
        {
            m_shipIcon.Sprite = BaseItemRow.GetRow<ShipRow>(line.Ship) is { } ship ? ShipIcon.LargeIcon(ship) : null;
            m_shipIcon.Colour = line.Sunk ? new Colour(0.7f, 0.7f, 0.7f) : Colour.White;
            m_shipLevel.SetArguments(line.ShipLevel);
        }
        else
        {
            MoveToPlaceOf(m_ship, m_captain);
        }
        m_killed.Active = line.Sunk;
        m_flag.Sprite = Flags.Load(line.Country, true);
        m_damage.Text = Number(line.Damage);
        m_healingGroup.Active = line.Healing > 0;
        m_heal.Text = Number(line.Healing);

        var (isCustom, progresses) = (rules.MatchType() == Match.CUSTOM, rules.InfamyProgression());
        m_infamy.Text = StringUtils.FormatInfamy(line.Infamy);
        // Custom battles show the infamy even when it is null; others need both rules with infamy
        // progression and a value.
        m_infamy.Object.Active = isCustom || progresses && line.Infamy != null;
        // The icon shows only when there is no ship beside the infamy.
        m_infamyIcon.Active = m_infamy.Object.Active && !hasShip;
        m_shipAndInfamyGroup.Active = m_infamy.Object.Active || hasShip;
        // HasInfamyChange reads this group's Active, so the condition also decides what callers
        // are told. A change of 0 still counts as one; only null doesn't.
        m_infamyChangeGroup.Active = m_infamyChangeText.Object.Active = line.InfamyChange != null && !isCustom && progresses;
        ShowChange(m_infamyChangeText, line.InfamyChange ?? 0);

        m_score.Text = Number(line.Score);
        m_stars.Prepare(line.Reward.Amount, line.Reward.Type, overrideColor: true, showIconWhenZero: true);

        // Fleet 1 takes the icon at index 0. Fleet 0 gives index -1 and a number past the list
        // finds nothing; both yield null, which hides the icon.
        var fleet = line.Fleet is { } number ? m_fleetIcons.ElementAtOrDefault((int)number - 1) : null;
        m_fleetIcon.Object.Active = fleet != null;
        m_fleetIcon.Sprite = fleet;
        Frame(line.Tier);
        // The list holds middle, first and last, in that order. Of five rows, row 0 takes sprite
        // 1, row 4 sprite 2 and the others sprite 0. A lone row counts as the first.
        m_border.Sprite = m_borders[index == 0 ? 1 : index == count - 1 ? 2 : 0];
        ShowLoadout(hasShip ? line.Items : []);
    }

    /// <summary>Moves what stands beside a ship to the ship's place: where players choose their ships during the battle, a row shows none.</summary>
    internal static void MoveToPlaceOf(SceneObject ship, SceneObject captain) =>
        captain.Rect.OffsetMin = captain.Rect.OffsetMin with { X = ship.Rect.OffsetMin.X + MarginWithoutShip };

    private void Frame(uint? tier)
    {
        // No tier means league 0, which has a picture name of its own. A tier without a row gives
        // null instead, and the backgrounds then stay as they are.
        var league = tier == null ? 0u : StaticData.LeagueTiers.FirstOrDefault(row => row.TierID == tier)?.LeagueNumber;
        if (league != null && SceneAssets.Get<Sprite>($"borders/results_border_corner_{league}") is { } ground)
        {
            foreach (var background in m_backgrounds)
                background.Sprite = ground;
        }
    }

    private void ShowLoadout(List<uint> items)
    {
        // Old slots go first, or filling the row again would add to them.
        m_loadout.DestroyChildren();
        m_loadout.Active = items.Count > 0;
        // Any item at all brings the full eight slots: three items leave five empty ones, and
        // items past the eighth are not shown. An item without a row or icon also leaves its slot
        // empty, so the others keep their positions.
        for (var i = 0; i < LoadoutSlots && items.Count > 0; i++)
        {
            var slot = SceneObject.Create("Dummy", m_loadout, true);
            slot.Rect.SizeDelta = new(SlotSize, SlotSize);
            if (i < items.Count && BaseItemRow.GetRow<ItemRow>(items[i]) is { Icon: { } icon } row)
            {
                slot.Name = row.IDText;
                slot.AddComponent<Image>(image => (image.Sprite, image.KeepsShape, image.TakesPointers) = (SceneAssets.Get<Sprite>(icon), true, false));
            }
        }
    }

    /// <summary>Shows a change of infamy in its colour.</summary>
    internal static void ShowChange(Label label, int change)
    {
        label.Colour = change == 0 ? Colour.White : Colour.Parse(change < 0 ? "loss" : "gain");
        // Positive numbers get a plus, negative ones a true minus sign: 20 gives +20, and 0 stays
        // plain.
        label.Text = change.ToString("+#;\u2212#;0", CultureInfo.InvariantCulture);
    }

    private static string Number(uint value) => StringUtils.ToStringWithThousandSeparators(value);

    /// <summary>Whether the battle has changed the player's infamy.</summary>
    public bool HasInfamyChange => m_infamyChangeGroup.Active;

    public ResultColumns Columns => m_columns;

    /// <summary>Opens the player's profile.</summary>
    public void Clicked()
    {
        // Bots have no profile to open, and the door may not exist; the click is then ignored,
        // without a sound.
        if (!Doors.Exists("player") || m_userID > LastPerson)
            return;
        Doors.Open("player", (m_userID, m_reportContext));
        AudioPlayerWrapper.PostEvent(AudioSettings.Instance?.ButtonClickEvent);
    }
}
