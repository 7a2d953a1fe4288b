using System.Globalization;
using Zorth.Client.Accounts;
using Zorth.Engine;
using Zorth.Proto;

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

    public Image? Portrait => m_captainIcon?.Image;

    public void Prepare(MemberInfo info)
    {
        m_name.Text = info.name;
        m_flag?.Sprite = Flags.Load(info.country, true);
        m_captainIcon?.Prepare(info.badge);
        m_captainLevel?.Text = info.captain_level.ToString(CultureInfo.InvariantCulture);
        m_guild?.Text = info.guild_nameSpecified ? PlayerName.Format(info.guild_name, info.guild_tag) : "";
        m_guildIcon?.Colour = info.guild_nameSpecified ? Colour.White : ZorthColors.disabled;
        m_infamy?.Text = StringUtils.FormatInfamy(info.infamySpecified ? info.infamy : null);
    }
}
