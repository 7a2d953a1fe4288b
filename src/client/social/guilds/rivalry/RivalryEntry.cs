using System.Globalization;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Rules.Net;

namespace Zorth.Client.Social.Guilds;

/// <summary>A row for a guild in the rivalry, with its boat on a lane.</summary>
public sealed class RivalryEntry : Behaviour
{
    /// <summary>Up to here the boat has no wake, which would cover the guild's name.</summary>
    private const float NoWakeBefore = 0.35f;

    [Bound] private Label m_name = null!;
    [Bound] private Label m_rank = null!;
    [Bound] private Label m_rivalryScore = null!;
    [Bound] private Label m_members = null!;
    [Bound] private Label m_topContributor = null!;
    [Bound] private SceneObject m_topGroup = null!;
    [Bound] private PriceLabel m_reward = null!;
    [Bound] private MultiImage m_border = null!;
    [Bound] private RectTransform m_boat = null!;
    [Bound] private Image m_hull = null!;
    [Bound] private RectTransform m_wake = null!;

    /// <summary>The lane from the start to the finish.</summary>
    [Bound] private SceneObject m_way = null!;
    [Bound] private SceneObject m_line = null!;
    private ulong m_guildID;

    public static bool IsOwn(GuildRivalryEntry entry) => GroupController.Instance?.GuildInfo is { } own && GroupAddress.FromRepr(own.Group).Id == entry.guild_id;

    /// <param name="position">How far the boat is on its lane, from 0 to 1; null for the results, which have no lanes.</param>
    public void Prepare(GuildRivalryEntry entry, float? position)
    {
        m_guildID = new GroupAddress(Group.Type.Guild, entry.guild_id).Repr;
        m_name.Text = entry.guild_name;
        m_rank.Text = string.Create(CultureInfo.InvariantCulture, $"{entry.rank + 1}.");
        m_rivalryScore.Text = entry.quests_completed.ToString(CultureInfo.InvariantCulture);
        // Somebody may have joined the own guild since the standings came.
        var members = IsOwn(entry) ? GroupController.Instance!.GuildInfo!.members.Count : (int)entry.members;
        m_members.Text = string.Create(CultureInfo.InvariantCulture, $"{members}/{entry.member_cap}");
        m_topGroup.Active = entry.top_contrib_user_nameSpecified;
        m_topContributor.Text = entry.top_contrib_user_name ?? "";
        m_reward.Object.Active = entry.guild_token_reward != 0;
        m_reward.Prepare(entry.guild_token_reward, ResourceType.Type.SC_GUILD, gain: false, overrideColor: true);
        m_border.SetSprite(IsOwn(entry) ? 1 : 0);
        m_way.Active = m_line.Active = position != null;
        GuildLook.ShowBoat(m_hull, m_guildID);
        // By anchors, since the lane's length depends on the screen.
        var anchor = Math.Clamp(position ?? 0, 0, 1);
        m_boat.AnchorMin = m_boat.AnchorMin with { X = anchor };
        m_boat.AnchorMax = m_boat.AnchorMax with { X = anchor };
        m_boat.Pivot = m_boat.Pivot with { X = anchor };
        m_boat.AnchoredPosition = m_boat.AnchoredPosition with { X = 0 };
        m_wake.Object.Active = anchor > NoWakeBefore;
    }

    public void Clicked() => GuildInfoDialog.Create(m_guildID).Show();
}
