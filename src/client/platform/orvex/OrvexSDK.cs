/*
 * Keeps two values for the whole process, both empty until InitializeCompat sets them together.
 */
namespace Orvex;

public static class OrvexSDK
{
    public static string Organisation { get; private set; } = "";

    public static string IdentityService { get; private set; } = "";

    public static void InitializeCompat(string organisation, string identityService) => (Organisation, IdentityService) = (organisation, identityService);
}
