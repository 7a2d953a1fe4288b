using Orvex;

namespace Zorth.Client.Platform;

/// <summary>Where the payment services act holds, players are told what of their money they earned and what they bought.</summary>
public static class PaymentServices
{
    /// <summary>The remote configuration allows it.</summary>
    public static bool IsEnabled { get; set; }

    /// <summary>It is known by now whether the act holds.</summary>
    public static bool IsPSAConsentsFetched { get; set; }

    public static bool IsPaymentServicesActApplicable => IsEnabled && Consents.IsPaymentServicesActApplicable();
}
