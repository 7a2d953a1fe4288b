/*
 * Carries the app's settings to Session, whose GetEnvironment leaves out a null BuildId or
 * Definition and replaces a null Locale.
 */
namespace Orvex;

public sealed class IdentitySessionParameters
{
    public string ServerUrl = "";
    public string ClientId = "";
    public string ClientVersion = "";
    public string ClientSecret = "";
    public string DistributionChannel = "";
    public string? Locale;
    public string? Definition;
    public string? BuildId;
}
