using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Achievements;

/// <summary>Finds the rewards of achievements in the tables.</summary>
internal static class AchievementRewards
{
    /// <summary>All rewards of a tier.</summary>
    public static BundleRow? BundleOf(AchievementRow row) => StaticData.Bundles.FirstOrDefault(bundle => bundle.BundleID == row.Reward);

    /// <summary>The first reward of a tier, to show it; null if there is none.</summary>
    public static Reward? Of(AchievementRow row) => BundleOf(row) switch
    {
        { Items: [var first, ..] } when BaseItemRow.GetRow<BaseItemRow>(first) is { } item => new Reward { item_id = item.ID },
        { Resources: [var price, ..] } => new Reward { resource = new Resource { type = price.Type, amount = (uint)price.Value } },
        _ => null,
    };
}
