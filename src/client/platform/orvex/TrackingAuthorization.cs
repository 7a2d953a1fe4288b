namespace Orvex;

/// <summary>The system's question whether the game may track the player. A desktop doesn't ask, and the game doesn't track.</summary>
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
