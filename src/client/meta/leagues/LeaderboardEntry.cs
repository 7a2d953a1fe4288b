/*
 * Fills a leaderboard row with a player's rank, points, label, rewards and online state. Prepare
 * can run again on the same row for another entry, so it sets or hides the optional parts each
 * time. It also keeps the player's id and the leaderboard's type, which Clicked needs to open the
 * profile.
 */
using System.Globalization;
using Zorth.Client.Accounts;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Platform;
using Zorth.Client.Social.Friendships;
using Zorth.Client.Social.Players;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Leagues;

/// <summary>A row for a player in a leaderboard. A click opens the player's profile.</summary>
public class LeaderboardEntry : Behaviour, ILeaderboardEntryBase
{
    private static readonly Colour s_otherPlayers = new(1, 0.7255f, 0);
    /// <summary>
    /// By rank, the best first. The length also decides how many ranks get a medal.
    /// </summary>
    private static readonly Colour[] s_medals = [.. new[] { "#FFBA30", "#B8C4CC", "#C97B4A" }.Select(Colour.Parse)];

    [Bound] private Label m_position = null!;
    [Bound] private Image m_medal = null!;
    [Bound] private Label m_points = null!;
    [Bound] private PlayerLabel m_playerLabel = null!;
    [Bound] private Image m_ground = null!;
    [Bound] private List<PriceLabel> m_rewards = [];
    [Bound] private Image? m_itemReward;
    [Bound] private OnlineIndicator m_onlineIndicator = null!;
    private uint m_id;
    private Leaderboard.Type m_type;

    public bool IsOwn(Leaderboard.Entry entry) => entry.id == PlayedMap.PlayerID;

    public virtual void Prepare(Leaderboard.Entry entry, Leaderboard.Type type, IReadOnlyList<BundleRow>? rewards)
    {
        (m_id, m_type) = (entry.id, type);
        var isOwn = IsOwn(entry);
        m_medal.Object.Active = entry.rank <= s_medals.Length;
        // Ranks count from 1, so rank 1 takes colour 0 and rank 3 takes colour 2; rank 4 has no
        // medal and leaves the colour alone.
        if (entry.rank <= s_medals.Length)
            m_medal.Colour = s_medals[entry.rank - 1];
        m_position.Text = string.Create(CultureInfo.InvariantCulture, $"{entry.rank}.");
        m_playerLabel.Prepare(new MemberInfo
        {
            id = entry.id,
            name = entry.name,
            country = entry.country,
            captain_level = entry.captain_level,
            badge = entry.badge,
            guild_name = entry.guild_name,
            guild_tag = entry.guild_tag,
        });
        m_points.Text = StringUtils.FormatInfamy(entry.points, entry.pointsSpecified);
        m_points.Colour = isOwn ? Colour.White : s_otherPlayers;
        m_ground.Sprite = SceneAssets.Get<Sprite>(isOwn ? "ship-and-crew/rowOwn" : "ui/row");
        // Null becomes an empty list, so that ShowRewards still runs and hides what the row showed
        // before.
        ShowRewards(rewards ?? []);
        // It is known only for friends.
        m_onlineIndicator.Object.Active = type == Leaderboard.Type.FRIEND_INFAMY;
        if (type == Leaderboard.Type.FRIEND_INFAMY && m_playerLabel.Portrait is { } portrait)
            ProfilePictures.Show(entry.id, portrait);
        // The player's own row is set online without asking SocialController.
        if (isOwn)
            m_onlineIndicator.SetOnline(true, null);
        else
            m_onlineIndicator.SetOnline(SocialController.Instance?.GetOnlineStatus(entry.id));
    }

    /// <summary>Shows the rewards for this place, and hides those of the player that the row showed before.</summary>
    private void ShowRewards(IReadOnlyList<BundleRow> bundles)
    {
        // Both labels are needed below. A row with fewer shows no rewards at all, not even the
        // item.
        if (m_rewards.Count < 2)
            return;
        // Adds up one resource over all bundles; a bundle without it counts as 0.
        int Sum(ResourceType.Type type) => bundles.Sum(bundle => bundle.GetResource(type) ?? 0);
        void Show(PriceLabel label, params ReadOnlySpan<ResourceType.Type> types)
        {
            // The order of the types is their priority: the first with a positive sum takes the
            // label. With no HC and 500 SC_ITEM, the label shows the 500; if both are 0, the loop
            // ends and the label is hidden.
            foreach (var type in types)
            {
                if (Sum(type) is var amount and > 0)
                {
                    label.Object.Active = true;
                    label.Prepare(new Price(type, amount), overrideColor: true);
                    return;
                }
            }
            label.Object.Active = false;
        }
        Show(m_rewards[0], ResourceType.Type.HC, ResourceType.Type.SC_ITEM);
        Show(m_rewards[1], ResourceType.Type.SC_CREW, ResourceType.Type.SEASON_POINT);
        if (m_itemReward == null)
            return;
        // Only the first item across the bundles gets a picture, since there is a single image for
        // it.
        var box = bundles.SelectMany(bundle => bundle.Items).Select(id => BaseItemRow.GetRow<BaseItemRow>(id)).FirstOrDefault();
        m_itemReward.Object.Active = box != null;
        if (box != null)
            m_itemReward.Sprite = SceneAssets.GetOrDefault<Sprite>(IconOf(box));
    }

    /// <summary>
    /// Other kinds of row give null, which is why the caller loads the sprite with GetOrDefault.
    /// </summary>
    private static string? IconOf(BaseItemRow row) => row switch
    {
        ItemBoxRow box => box.Icon,
        ItemRow item => item.Icon,
        _ => null,
    };

    public void Clicked() => People.Show(m_id, ReportContext.Leaderboard(m_type));
}
