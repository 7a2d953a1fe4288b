/*
 * Creates the dialog and fills its label with the amount and type of the reward's resource, which
 * must be present, as a gain. The caller has to show the dialog.
 */
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;

namespace Zorth.Client.Meta.Shops;

/// <summary>Shows the pearls that the player gets each day with premium.</summary>
public sealed class SubscriptionRewardDialog : Dialog
{
    [Bound] private PriceLabel m_rewardPriceLabel = null!;

    public static SubscriptionRewardDialog Create(Reward reward)
    {
        var dialog = GetInstance<SubscriptionRewardDialog>(DialogAssets.Require(nameof(SubscriptionRewardDialog)));
        dialog.m_rewardPriceLabel.Prepare(reward.resource.amount, reward.resource.type, gain: true, overrideColor: true, largeIcon: true);
        return dialog;
    }
}
