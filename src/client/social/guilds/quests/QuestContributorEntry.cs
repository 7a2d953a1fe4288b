/*
 * Fills one row of a contributors' list for two kinds of contribution. Both public Prepare methods
 * pass the member, rank and trophies to the private one and then set the parts in which they
 * differ: a quest row has points and perhaps a bonus, a board row has neither. The private method
 * keeps the player's id, which Clicked uses to open the profile.
 */
using System.Globalization;
using Zorth.Client.Accounts;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Items;
using Zorth.Client.Social.Players;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Quests;

namespace Zorth.Client.Social.Guilds;

/// <summary>A row that shows what a member has contributed to a quest or to a whole board. A click opens the player's profile.</summary>
public sealed class QuestContributorEntry : Behaviour
{
    [Bound] private Label m_position = null!;
    [Bound] private PlayerLabel m_playerLabel = null!;
    [Bound] private Label m_points = null!;
    [Bound] private SceneObject m_scoreGroup = null!;
    [Bound] private QuestPicture m_icon = null!;
    [Bound] private Label m_trophies = null!;
    [Bound] private PriceLabel m_extraReward = null!;
    [Bound] private SceneObject m_highlight = null!;
    private uint m_id;

    /// <summary>
    /// Looks for the member in the current guild first, then in the info that came along, then
    /// among known players. If all fail, a placeholder named "?" keeps the row usable. GuildInfo
    /// may be missing, which skips the first step.
    /// </summary>
    private void Prepare(uint id, MemberInfo? info, uint rank, uint trophies)
    {
        m_id = id;
        // For a former member the data comes from the message or from earlier ones.
        var memberInfo = GroupController.Instance?.GuildInfo?.members.Find(member =>
            member.id == id) ?? info ?? KnownPlayers.KnownMemberInfos.GetValueOrDefault(id) ?? new MemberInfo { id = id, name = "?" };
        m_playerLabel.Prepare(memberInfo);
        // Ranks count from 0, so rank 0 shows "1.".
        m_position.Text = string.Create(CultureInfo.InvariantCulture, $"{rank + 1}.");
        m_trophies.Text = trophies.ToString(CultureInfo.InvariantCulture);
        m_highlight.Active = id == PlayedMap.PlayerID;
    }

    public void Prepare(QuestContribution contribution, Quest quest)
    {
        Prepare(contribution.user_id, contribution.member_info, contribution.rank, contribution.trophies);
        // Set in both overloads, because a row keeps its state and this class serves both kinds of
        // list.
        m_scoreGroup.Active = true;
        m_icon.Prepare(QuestRules.RowOf(quest.quest_type_id));
        m_points.Text = StringUtils.ToStringWithThousandSeparators((int)contribution.progress);
        var bonus = contribution.bonus_resources.FirstOrDefault();
        // Hidden without a bonus or with an amount of 0. Just the first bonus is shown.
        m_extraReward.Object.Active = bonus is { amount: > 0 };
        if (bonus != null)
            m_extraReward.Prepare(bonus.amount, bonus.type, gain: true, overrideColor: true);
    }

    public void Prepare(BoardContribution contribution, int position)
    {
        // If the message has no rank, the caller's position takes its place. It must count from 0
        // as ranks do: position 4 shows "5.".
        Prepare(contribution.user_id, contribution.member_info, contribution.rankSpecified ? contribution.rank : (uint)position, contribution.trophies);
        m_scoreGroup.Active = m_extraReward.Object.Active = false;
    }

    public void Clicked() => People.Show(m_id);
}
