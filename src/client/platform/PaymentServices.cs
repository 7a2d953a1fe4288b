using Orvex;

namespace Zorth.Client.Platform;

/// <summary>Whether a law on payment services applies to the player. If so, the game shows how much of a currency was bought and how much was earned, and asks before each payment.</summary>
public static class PaymentServices
{
    /// <summary>Whether the remote configuration lets the law apply.</summary>
    public static bool IsEnabled { get; set; }

    /// <summary>Whether it is already known if the law applies.</summary>
    public static bool IsPSAConsentsFetched { get; set; }

    public static bool IsPaymentServicesActApplicable => IsEnabled && Consents.IsPaymentServicesActApplicable();
}
