/*
 * Fills a leaderboard row for a guild and gives the player's own guild a different background.
 * Prepare keeps the guild's id, from which Clicked builds the address for the guild's page. The
 * type and rewards that the interface passes are not used here.
 */
using System.Globalization;
using Zorth.Client.Accounts;
using Zorth.Client.Platform;
using Zorth.Client.Social.Guilds;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Net;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Leagues;

/// <summary>A row for a guild in the leaderboard of guilds.</summary>
public sealed class LeaderboardGuildEntry : Behaviour, ILeaderboardEntryBase
{
    [Bound] private Label m_position = null!;
    [Bound] private Label m_name = null!;
    [Bound] private Label m_infamy = null!;
    [Bound] private Label m_nameAndCapacity = null!;
    [Bound] private Image m_ground = null!;
    private ulong m_guild;

    /// <summary>
    /// Without a controller or guild info the pattern fails, so no row counts as the player's own.
    /// </summary>
    public bool IsOwn(Leaderboard.Entry entry) => GroupController.Instance?.GuildInfo is { } own && own.Group == entry.guild_id;

    public void Prepare(Leaderboard.Entry entry, Leaderboard.Type type, IReadOnlyList<BundleRow>? rewards)
    {
        m_guild = entry.guild_id;
        m_position.Text = string.Create(CultureInfo.InvariantCulture, $"{entry.rank}.");
        m_name.Text = PlayerName.Format(entry.guild_name, entry.guild_tag);
        m_infamy.Text = StringUtils.FormatInfamy(entry.points, entry.pointsSpecified);
        m_nameAndCapacity.Text = $"{entry.guild_members} / {entry.guild_capacity}";
        m_ground.Sprite = SceneAssets.Get<Sprite>(IsOwn(entry) ? "ship-and-crew/rowOwn" : "ui/row");
    }

    public void Clicked()
    {
        // Opens the page only if that door exists; otherwise a click does nothing.
        if (Doors.Exists("guild-info"))
            Doors.Open("guild-info", GroupAddress.FromRepr(m_guild));
    }
}
