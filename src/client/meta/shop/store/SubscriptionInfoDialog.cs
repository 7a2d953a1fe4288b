using Zorth.Client.Ui;

namespace Zorth.Client.Meta.Shops;

/// <summary>The terms of premium. A desktop's store has nothing to restore.</summary>
public sealed class SubscriptionInfoDialog : Dialog
{
    public static SubscriptionInfoDialog Create() => GetInstance<SubscriptionInfoDialog>(DialogAssets.Require(nameof(SubscriptionInfoDialog)));
}
