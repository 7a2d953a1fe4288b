/*
 * Implements the sign-in button with static calls to the social controller. Signing in reports
 * back through UpdateSynchedStatus, while signing out passes no callback.
 */
using Zorth.Client.Social.Friendships;
using Zorth.Engine;

namespace Zorth.Client.Meta.Options;

/// <summary>Links the account to the player's one at the phone's games service.</summary>
public sealed class GooglePlayGamesButton : SignInButton
{
    public enum ServiceType
    {
        GAME_CENTER = 0,
        GOOGLE_PLAY_GAMES = 1,
    }

    [Bound] private ServiceType m_service = ServiceType.GOOGLE_PLAY_GAMES;

    /// <summary>
    /// With GAME_CENTER chosen the button is never available.
    /// </summary>
    protected override bool IsAvailable => m_service == ServiceType.GOOGLE_PLAY_GAMES && SocialController.HasGameService;

    /// <summary>
    /// The enum's name is part of the key: GOOGLE_PLAY_GAMES gives GOOGLE_PLAY_GAMES_TOKEN, so
    /// renaming a value changes the key.
    /// </summary>
    protected override string TokenKey => m_service + "_TOKEN";

    protected override bool IsSignedIn => SocialController.IsAuthenticated();

    protected override string SignOutQuestion => "MI_GOOGLE_PLAY_LOGOUT";

    protected override void SignIn() => SocialController.Authenticate(UpdateSynchedStatus);

    protected override void SignOut() => SocialController.Logout();
}
