/*
 * Creates the dialog from its required asset; the caller has to show it.
 */
using Zorth.Client.Ui;

namespace Zorth.Client.Meta.Shops;

/// <summary>Explains the terms of premium.</summary>
public sealed class SubscriptionInfoDialog : Dialog
{
    public static SubscriptionInfoDialog Create() => GetInstance<SubscriptionInfoDialog>(DialogAssets.Require(nameof(SubscriptionInfoDialog)));
}
