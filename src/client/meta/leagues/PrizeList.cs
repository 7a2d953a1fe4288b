/*
 * Rebuilds two groups of children from reward bundles: icons for the items and a label for each
 * type of resource. ShowTop looks up the bundles for first place and passes them to Show, while
 * SeasonRewardDialog also uses Sum on its own to find the season points.
 */
using Zorth.Client.Items;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Leagues;

/// <summary>Lists the items and resources of a reward.</summary>
public sealed class PrizeList : Behaviour
{
    [Bound] private SceneObject m_items = null!;
    [Bound] private SceneObject m_resources = null!;
    [Bound] private SceneObject m_price = null!;
    [Bound] private float m_iconSize = 128;

    /// <summary>Shows the contents of one or more bundles, with the sums of their resources.</summary>
    public void Show(IReadOnlyCollection<BundleRow> bundles)
    {
        m_items.DestroyImmediateChildren();
        m_resources.DestroyImmediateChildren();
        foreach (var id in bundles.SelectMany(bundle => bundle.Items))
        {
            // An id without a row or an icon is left out, and the rest are still shown.
            if (BaseItemRow.GetRow<BaseItemRow>(id) is not { } row || BaseItemIcon.Create(row.ID) is not { } icon)
                continue;
            icon.Object.SetParent(m_items);
            icon.Object.Rect.SizeDelta = new System.Numerics.Vector2(m_iconSize);
            icon.Object.GetOrAdd<LayoutElement>().PreferredWidth = m_iconSize;
            icon.Object.GetOrAdd<LayoutElement>().PreferredHeight = m_iconSize;
            icon.OpenInfoFromClick(ItemInfoDialog.Mode.View);
            icon.DisableDragging();
        }
        foreach (var price in Sum(bundles))
        {
            var label = m_price.Copy(m_resources);
            label.Active = true;
            label.Require<PriceLabel>().Prepare(price, overrideColor: true, largeIcon: true);
        }
    }

    /// <summary>
    /// Two bundles with 100 and 50 of one type and 5 of another give two prices, 150 and 5.
    /// </summary>
    public static IEnumerable<Price> Sum(IEnumerable<BundleRow> bundles) =>
        bundles.SelectMany(bundle => bundle.Resources).GroupBy(price => price.Type).Select(group => new Price(group.Key, group.Sum(price => price.Value)));

    /// <summary>Shows the reward for the best player of a tier at the end of a season.</summary>
    public void ShowTop(LeagueTierRow tier, uint season)
    {
        var bundles = LeagueRewardRow.BundlesFor(season, tier.TierID, 1);
        if (bundles.Count == 0)
            Log.Error($"Reward not found for tier {tier.TierID} rank 1");
        // An empty list is passed on too, so that the prizes of an earlier call are cleared.
        Show(bundles);
    }
}
