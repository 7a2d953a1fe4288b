/*
 * Fills one player's row from an ArenaInfo.Player. Init does this in one pass and takes the rules
 * and the observed player from PlayedMap, which must describe the battle by then. Data that is
 * missing leaves its part hidden, empty or as it was.
 */
using Zorth.Client.Battle.Sim;
using Zorth.Client.Items;
using Zorth.Client.Platform;
using Zorth.Client.Startup;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Match;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Results;

/// <summary>A row for a player in the lists that are shown while a battle is loaded.</summary>
public sealed class ArenaInfoPlayerLabel : Behaviour, IArenaInfoPlayerLabel
{
    /// <summary>What stands beside the ship.</summary>
    [Bound] private SceneObject m_captain = null!;
    [Bound] private Label m_name = null!;
    [Bound] private Label m_guild = null!;
    [Bound] private Label m_infamy = null!;
    [Bound] private Image m_guildIcon = null!;
    [Bound] private Image m_shipIcon = null!;
    [Bound] private Image m_flag = null!;
    [Bound] private Image? m_background;
    [Bound] private Image m_fleetIcon = null!;
    [Bound] private TextLocalizer m_shipLevel = null!;
    [Bound] private SceneObject? m_highlight;
    [Bound] private SceneObject m_infamyGroup = null!;
    [Bound] private LeagueIcon? m_leagueIcon;
    [Bound] private List<Sprite> m_fleetIcons = [];

    public void Init(ArenaInfo.Player player)
    {
        var isObserved = player.user_id == PlayedMap.PreferredPlayerToObserve;
        m_name.Text = player.name;
        if (isObserved)
            m_name.Colour = ZorthColors.player;
        m_highlight?.Active = isObserved;
        m_guild.Text = player.guild ?? "";
        m_guildIcon.Colour = string.IsNullOrEmpty(player.guild) ? ZorthColors.disabled : Colour.White;

        var rules = PlayedMap.ArenaRules;
        // Rules with ship selection hide the ship's icon and level, and m_captain moves to the
        // icon's place.
        m_shipIcon.Object.Active = m_shipLevel.Object.Active = !rules.ShipSelect();
        if (rules.ShipSelect())
        {
            ResultPlayerStats.MoveToPlaceOf(m_shipIcon.Object, m_captain);
        }
        else
        {
            m_shipIcon.Sprite = BaseItemRow.GetRow<ShipRow>(player.ship) is { } ship ? ShipIcon.LargeIcon(ship) : null;
            m_shipLevel.SetArguments(player.ship_level);
        }
        m_flag.Sprite = Flags.Load(player.country, true);
        m_infamy.Text = StringUtils.FormatInfamy(player.infamySpecified ? player.infamy : null);
        // A custom battle shows the group even without a value, for which FormatInfamy gets null.
        // Other battles need both rules that change infamy and a value for this player.
        m_infamyGroup.Active = rules.MatchType() == Data.MatchType.Type.CUSTOM || rules.InfamyProgression() && player.infamySpecified;
        m_background?.Object.Active = m_infamyGroup.Active;
        // The player's border is the id of a league tier. An unknown id leaves the background and
        // the league icon as they were.
        if (StaticData.LeagueTiers.FirstOrDefault(row => row.TierID == player.border) is { } tier)
        {
            m_background?.Sprite = LoadBorder(tier.LeagueNumber);
            m_leagueIcon?.Prepare(tier.LeagueNumber, tier.TierNumber);
        }
        m_fleetIcon.Object.Active = player.fleet_idSpecified;
        // Fleet ids count from 1, so id 1 takes the first sprite. An id outside the list keeps the
        // present sprite.
        if (player.fleet_idSpecified)
            m_fleetIcon.Sprite = m_fleetIcons.ElementAtOrDefault((int)player.fleet_id - 1) ?? m_fleetIcon.Sprite;
    }

    public static Sprite? LoadBorder(uint league) => SceneAssets.Get<Sprite>($"borders/border_corner_{league}");
}
