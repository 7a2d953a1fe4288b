/*
 * Fills one row from a search result and keeps the guild's address, so that a click can open
 * GuildInfoDialog for it. JoinGuildView copies the row for each result and calls Prepare on the
 * copy before the player can use it.
 */
using System.Globalization;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;

namespace Zorth.Client.Social.Guilds;

/// <summary>A row for a guild in the list of those that the player can join.</summary>
public sealed class GuildEntry : Behaviour
{
    [Bound] private Image m_fort = null!;
    [Bound] private Label m_name = null!;
    [Bound] private Label m_tag = null!;
    [Bound] private Label m_members = null!;
    [Bound] private Label m_infamy = null!;
    [Bound] private Image m_type = null!;
    [Bound] private TextLocalizer m_typeText = null!;
    [Bound] private Gauge m_crew = null!;
    [Bound] private SceneObject m_full = null!;
    /// <summary>
    /// Set by Prepare. Clicked passes on only this address, and the dialog gets the guild's details
    /// by itself.
    /// </summary>
    private ulong m_guild;

    public void Prepare(GuildSearchResults.Guild guild)
    {
        m_guild = guild.address;
        GuildLook.ShowFort(m_fort, guild.address);
        m_name.Text = guild.properties.name;
        m_tag.Text = $"[{guild.properties.tag}]";
        m_members.Text = string.Create(CultureInfo.InvariantCulture, $"{guild.member_count}/{guild.capacity}");
        m_infamy.Text = StringUtils.ToStringWithThousandSeparators((int)guild.rating);
        GuildLook.ShowKind(guild.properties.flags, m_type, m_typeText);
        // With 45 members of 50 the gauge stands at 0.9. The lower bound of 1 avoids a division by
        // zero if the capacity is 0.
        m_crew.Jump(guild.member_count / (float)Math.Max(guild.capacity, 1));
        m_full.Active = guild.member_count >= guild.capacity;
    }

    public void Clicked() => GuildInfoDialog.Create(m_guild).Show();
}
