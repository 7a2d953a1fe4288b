using Zorth.Client.Platform;
using Zorth.Client.Startup;

namespace Zorth.Client.Social.Friendships;

/// <summary>Signs the player in with the Apple account of their phone, and links the game's account to it.</summary>
public sealed class SignInWithAppleController : SingletonPersistentBehaviour<SignInWithAppleController>
{
    public enum State
    {
        LOGGED_OUT = 0,
        LOGGED_IN = 1,
        LOGGING_IN = 2,
    }

    private const string IdKey = "SIGN_IN_WITH_APPLE_ID", TokenKey = "SIGN_IN_WITH_APPLE_TOKEN";

    public static readonly ZorthEvent<State> StatusChanged = new();

    private State m_status;

    /// <summary>This platform's way to sign in; null if there is none, as on a desktop.</summary>
    public static ISignInWithApple? Plugin { get; set; }

    public static bool IsSiwaAvailable() => Plugin != null;

    public State Status
    {
        get => m_status;
        private set
        {
            m_status = value;
            StatusChanged.Invoke(value);
        }
    }

    protected override void OnStart()
    {
        if (ZorthPrefs.HasKey(IdKey) && ZorthPrefs.HasKey(TokenKey))
            Status = State.LOGGED_IN;
    }

    public void Login()
    {
        if (Status == State.LOGGING_IN || Plugin is not { } plugin)
            return;
        Status = State.LOGGING_IN;
        plugin.LogIn(OnLoggedIn);
    }

    private void OnLoggedIn(string? error, string userId, string? idToken)
    {
        if (error != null || string.IsNullOrEmpty(idToken) || Bootstrap.Instance is not { } start)
        {
            Status = State.LOGGED_OUT;
            return;
        }
        start.StartRoutine(start.RegisterSignInWithApple(userId, idToken, () => Status = State.LOGGED_IN, () => Status = State.LOGGED_OUT));
    }

    /// <summary>Signs out on this device. The accounts stay linked.</summary>
    public void Logout()
    {
        ZorthPrefs.DeleteKey(IdKey);
        ZorthPrefs.DeleteKey(TokenKey);
        Status = State.LOGGED_OUT;
    }
}
