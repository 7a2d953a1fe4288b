using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Achievements;

/// <summary>What a tier's reward holds that can be shown as one.</summary>
internal static class AchievementRewards
{
    public static BundleRow? BundleOf(AchievementRow row) => StaticData.Bundles.FirstOrDefault(bundle => bundle.BundleID == row.Reward);

    public static Reward? Of(AchievementRow row) => BundleOf(row) switch
    {
        { Items: [var first, ..] } when BaseItemRow.GetRow<BaseItemRow>(first) is { } item => new Reward { item_id = item.ID },
        { Resources: [var price, ..] } => new Reward { resource = new Resource { type = price.Type, amount = (uint)price.Value } },
        _ => null,
    };
}
