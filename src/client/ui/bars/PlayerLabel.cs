/*
 * Fills a row with a player's details from either of two messages. Both Prepare overloads reduce
 * their message to the same plain values, with null for a missing guild or rating, and pass them
 * to Show. Only the overload for a battle's player sets the league badge. The name label is
 * required, while other parts that aren't bound are skipped.
 */
using System.Globalization;
using Zorth.Client.Accounts;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Client.Ui;

/// <summary>Shows a player's name, country, portrait, level, guild and rating in one row.</summary>
public sealed class PlayerLabel : Behaviour
{
    [Bound] private Label m_name = null!;
    [Bound] private Image? m_flag;
    [Bound] private CaptainIcon? m_captainIcon;
    [Bound] private Label? m_captainLevel;
    [Bound] private Label? m_guild;
    [Bound] private Image? m_guildIcon;
    [Bound] private Label? m_infamy;
    [Bound] private LeagueIcon? m_leagueIcon;

    public Image? Portrait => m_captainIcon?.Image;

    /// <summary>
    /// The Specified flags decide here, so that an absent rating arrives as null and not as the
    /// field's default.
    /// </summary>
    public void Prepare(MemberInfo info) => Show(info.name, info.country, info.badge, info.captain_level,
        info.guild_nameSpecified ? PlayerName.Format(info.guild_name, info.guild_tag) : null, info.infamySpecified ? info.infamy : null);

    /// <summary>Shows a player of the present battle, with the badge of their league.</summary>
    public void Prepare(ArenaInfo.Player player)
    {
        Show(player.name, player.country, player.badge, player.captain_level, string.IsNullOrEmpty(player.guild) ? null : player.guild, player.infamySpecified ? player.infamy : null);
        // The player's border is matched against tier ids; without a match the badge is hidden, so
        // that a reused row doesn't show the previous player's league.
        var tier = StaticData.LeagueTiers.FirstOrDefault(row => row.TierID == player.border);
        m_leagueIcon?.Object.Active = tier != null;
        if (tier != null)
            m_leagueIcon?.Prepare(tier);
    }

    private void Show(string name, uint country, uint badge, uint level, string? guild, uint? infamy)
    {
        m_name.Text = name;
        m_flag?.Sprite = Flags.Load(country, true);
        // Asks for the small portrait, so this call loads nothing that FreeImageIfNeeded would
        // have to release.
        m_captainIcon?.Prepare(badge);
        m_captainLevel?.Text = level.ToString(CultureInfo.InvariantCulture);
        m_guild?.Text = guild ?? "";
        // Without a guild the icon isn't hidden but only takes the disabled colour.
        m_guildIcon?.Colour = guild != null ? Colour.White : ZorthColors.disabled;
        m_infamy?.Text = StringUtils.FormatInfamy(infamy);
    }
}
