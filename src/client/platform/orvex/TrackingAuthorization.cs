namespace Orvex;

/// <summary>Desktops don't ask for tracking; nothing tracks.</summary>
public sealed class TrackingAuthorization
{
    public enum Status
    {
        NotDetermined,
        Restricted,
        Denied,
        Authorized,
    }

    public static bool IsAvailable() => false;

    public static Status GetStatus() => Status.Authorized;

    public void RequestAuthorization(Action<Status> completion) => Zorth.Engine.MainThread.Post(() => completion(GetStatus()));
}
