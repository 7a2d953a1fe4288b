using Zorth.Engine;

namespace Zorth.Client.Platform;

/// <summary>An id that the device itself gives. A desktop gives none, so logins carry only the id of the installation.</summary>
public sealed class ZorthDeviceID : Component
{
    public static string? getZorthDeviceID() => null;

    public static void resetZorthDeviceID() { }
}
