using System.Globalization;
using System.Runtime.CompilerServices;

namespace Zorth.Tests;

internal static class OwnLanguage
{
    /// <summary>
    /// Tests run in the same language, formats and time zone on every machine. One about the system's language sets
    /// <see cref="CultureInfo.CurrentUICulture"/> itself.
    /// </summary>
    [ModuleInitializer]
    internal static void Take()
    {
        CultureInfo.DefaultThreadCurrentCulture = CultureInfo.DefaultThreadCurrentUICulture = CultureInfo.InvariantCulture;
        CultureInfo.CurrentCulture = CultureInfo.CurrentUICulture = CultureInfo.InvariantCulture;
        // For programs that a test starts.
        Environment.SetEnvironmentVariable("LC_ALL", "C.UTF-8");
        Environment.SetEnvironmentVariable("TZ", "UTC");
        TimeZoneInfo.ClearCachedData();
    }
}
