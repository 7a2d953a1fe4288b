/*
 * Turns a BattleFinished message into a queued notification. Show makes the popup, fills it
 * through Prepare and only then enqueues it, so it is complete when its turn comes. Prepare
 * derives the outcome from the team scores, and shows the map, infamy, resources and experience as
 * the message gives them.
 */
using System.Globalization;
using Zorth.Client.Accounts;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Results;

/// <summary>A notification with the result of a battle that the player has left early.</summary>
public sealed class BattleOverPopup : NotificationPopup
{
    [Bound] private Image m_gradient = null!;
    [Bound] private SceneObject m_infamyIcon = null!;
    [Bound] private Label m_infamyChange = null!;
    [Bound] private TextLocalizer m_outcome = null!;
    [Bound] private Label m_result = null!;
    [Bound] private TextLocalizer m_map = null!;
    [Bound] private Label m_xp = null!;
    [Bound] private PriceLabel m_tokens = null!;
    [Bound] private PriceLabel m_gold = null!;
    [Bound] private PriceLabel m_sugar = null!;
    [Bound] private PriceLabel m_pearls = null!;

    [Door("battle-over")]
    public static void Show(BattleFinished battleFinished)
    {
        // The tutorial is checked first, so no popup is made there. Make may also yield null, and
        // then the message is dropped.
        if (PlayedMap.MapData?.Type == MapType.Type.TUTORIAL || Make<BattleOverPopup>("BattleOverPopup") is not { } popup)
            return;
        popup.Prepare(battleFinished);
        popup.Enqueue();
    }

    private void Prepare(BattleFinished msg)
    {
        // The own side's score comes first in the list. A missing score counts as 0, so an empty
        // list reads as a tie of 0-0. In a free for all with 5, 9, 7 and 2, two scores beat the
        // own 5, which gives #3, while the outcome still compares only 5 with 9.
        var (own, other) = (msg.team_scores.ElementAtOrDefault(0), msg.team_scores.ElementAtOrDefault(1));
        (m_outcome.TextID, m_gradient.Colour) = own.CompareTo(other) switch
        {
            0 => ("MT_COMBAT_RESULT_TIE", Colour.FromBytes(100, 170, 255)),
            > 0 => ("MT_COMBAT_RESULT_VICTORY", new Colour(0, 1, 0)),
            _ => ("MT_COMBAT_RESULT_LOSS", new Colour(1, 0, 0)),
        };
        // With more than two sides it was a free for all, where the place counts.
        m_result.Text = msg.team_scores.Count > 2 ? $"#{msg.team_scores.Count(score => score > own) + 1}" : $"{own}-{other}";
        // Single throws unless exactly one map has this ID.
        m_map.TextID = StaticData.Maps.Single(row => row.ID == msg.map_id).Name;
        var change = msg.infamy_delta;
        // The sign is always white and the digits take the label's colour set below: 15 shows a
        // white plus and a green 15.
        m_infamyChange.Text = change.ToString("<color=white>+</color>0;<color=white>-</color>0;0", CultureInfo.InvariantCulture);
        m_infamyChange.Colour = change > 0 ? ZorthColors.green : change < 0 ? ZorthColors.red : Colour.White;
        m_infamyChange.Object.Active = m_infamyIcon.Active = msg.infamy_deltaSpecified;
        void Show(PriceLabel label, ResourceType.Type type)
        {
            // Set before Prepare is called on the label. A resource missing from the message is
            // shown as 0.
            label.HadNoRoom = ZorthResources.IsFull(type);
            label.Prepare(msg.resources.FirstOrDefault(r => r.type == type)?.amount ?? 0, type, overrideColor: true, showIconWhenZero: true);
        }
        Show(m_tokens, ResourceType.Type.VICTORY_TOKEN);
        Show(m_gold, ResourceType.Type.SC_ITEM);
        Show(m_sugar, ResourceType.Type.SC_CREW);
        Show(m_pearls, ResourceType.Type.HC);
        m_xp.Text = msg.xp.ToString(CultureInfo.InvariantCulture);
    }
}
