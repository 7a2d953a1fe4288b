/*
 * Fills one entry of the rewards list from a level's row. Resources and the item come from the
 * reward bundle, limits from the row itself, and unlocks from CaptainUnlocks. CaptainJourneyView
 * calls Prepare again when an entry is to show another level, so what the former level left behind
 * is replaced or hidden.
 */
using Zorth.Client.Items;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Crews;

/// <summary>Shows all that a player level brings: resources, an item, higher limits and unlocked features.</summary>
public sealed class CaptainLevelUpRewards : Behaviour
{
    [Bound] private PriceLabel m_goldReward = null!;
    [Bound] private PriceLabel m_sugarReward = null!;
    [Bound] private PriceLabel m_pearlReward = null!;
    [Bound] private PriceLabel m_starReward = null!;
    [Bound] private PriceLabel m_goldCapacity = null!;
    [Bound] private PriceLabel m_sugarCapacity = null!;
    [Bound] private SceneObject m_itemReward = null!;
    [Bound] private SceneObject m_itemRewardIconRoot = null!;
    [Bound] private SceneObject m_unlockArea = null!;
    /// <summary>
    /// The places for unlocks; their number limits how many are shown.
    /// </summary>
    [Bound] private List<CaptainLevelUpReward> m_captainLevelUpRewards = [];
    private CaptainRow? m_captainRow;

    public void Prepare(CaptainRow captainRow)
    {
        // Filling an entry with the row it already shows does nothing, which spares rebuilding the
        // item icon.
        if (m_captainRow == captainRow)
            return;
        m_captainRow = captainRow;
        // Null if no bundle has this ID. All amounts are then 0 and their labels hidden, as is the
        // item.
        var bundle = StaticData.Bundles.FirstOrDefault(row => row.BundleID == captainRow.RewardBundleID);
        void Show(PriceLabel label, ResourceType.Type type)
        {
            var amount = bundle?.GetResource(type) ?? 0;
            label.Object.Active = amount > 0;
            label.Prepare(amount, type, overrideColor: true, largeIcon: true);
        }
        Show(m_goldReward, ResourceType.Type.SC_ITEM);
        Show(m_sugarReward, ResourceType.Type.SC_CREW);
        Show(m_pearlReward, ResourceType.Type.HC);
        Show(m_starReward, ResourceType.Type.VICTORY_TOKEN);
        m_goldCapacity.Prepare(captainRow.SCItemLimit, ResourceType.Type.SC_ITEM, overrideColor: true);
        m_sugarCapacity.Prepare(captainRow.SCCrewLimit, ResourceType.Type.SC_CREW, overrideColor: true);

        // Removes the former level's icon, which would otherwise stay beside the new one.
        m_itemRewardIconRoot.DestroyChildren();
        m_itemReward.Active = bundle is { Items.Count: > 0 };
        // Only the first item of a bundle gets an icon.
        if (bundle is { Items: [var id, ..] } && BaseItemIcon.Create(id) is { } icon)
        {
            icon.DisableDragging();
            icon.OpenInfoFromClick(ItemInfoDialog.Mode.View);
            icon.FillInto(m_itemRewardIconRoot);
        }

        // Only as many as there are places.
        var unlocks = CaptainUnlocks.Of(captainRow.LevelID);
        // Runs over the places, not the unlocks, so that spare ones are switched off: with three
        // places and one unlock, the last two are hidden. Surplus unlocks are dropped from the end
        // of their display order.
        for (var i = 0; i < m_captainLevelUpRewards.Count; i++)
        {
            m_captainLevelUpRewards[i].Object.Active = i < unlocks.Count;
            if (i < unlocks.Count)
                m_captainLevelUpRewards[i].Prepare(unlocks[i]);
        }
        m_unlockArea.Active = unlocks.Count > 0;
    }
}
