using Zorth.Engine;

namespace Zorth.Client.Platform;

/// <summary>The device's own id. A desktop has none, so logins have only the id of the installation.</summary>
public sealed class ZorthDeviceID : Component
{
    public static string? getZorthDeviceID() => null;

    public static void resetZorthDeviceID() { }
}
