using System.Globalization;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Net;
using Zorth.UI;

namespace Zorth.Social;

/// <summary>A guild in the regatta, on a lane of its own.</summary>
public sealed class RivalryEntry : Behaviour
{
    [Bound] private Label m_name = null!;
    [Bound] private Label m_rank = null!;
    [Bound] private Label m_rivalryScore = null!;
    [Bound] private Label m_members = null!;
    [Bound] private Label m_topContributor = null!;
    [Bound] private SceneObject m_topGroup = null!;
    [Bound] private PriceLabel m_reward = null!;
    [Bound] private MultiImage m_border = null!;
    [Bound] private Image m_boat = null!;

    /// <summary>From the start to the line.</summary>
    [Bound] private RectTransform m_lane = null!;
    private ulong m_guildID;

    public static bool IsOwn(GuildRivalryEntry entry) => GroupController.Instance?.GuildInfo is { } own && GroupAddress.FromRepr(own.Group).Id == entry.guild_id;

    /// <param name="way">How far the boat has come, from 0 to 1.</param>
    public void Prepare(GuildRivalryEntry entry, float way)
    {
        m_guildID = new GroupAddress(Group.Type.Guild, entry.guild_id).Repr;
        m_name.Text = entry.guild_name;
        m_rank.Text = (entry.rank + 1).ToString(CultureInfo.InvariantCulture);
        m_rivalryScore.Text = entry.quests_completed.ToString(CultureInfo.InvariantCulture);
        m_members.Text = string.Create(CultureInfo.InvariantCulture, $"{entry.members}/{entry.member_cap}");
        m_topGroup.Active = entry.top_contrib_user_nameSpecified;
        m_topContributor.Text = entry.top_contrib_user_name ?? "";
        m_reward.Object.Active = entry.guild_token_reward != 0;
        m_reward.Prepare(entry.guild_token_reward, ResourceType.Type.SC_GUILD, gain: false, overrideColor: true);
        m_border.SetSprite(IsOwn(entry) ? 1 : 0);
        GuildLook.ShowBoat(m_boat, m_guildID);
        var boat = m_boat.Object.Rect;
        boat.AnchoredPosition = boat.AnchoredPosition with { X = (m_lane.Width - boat.Width) * Math.Clamp(way, 0, 1) };
    }

    public void Clicked() => GuildInfoDialog.Create(m_guildID).Show();
}
