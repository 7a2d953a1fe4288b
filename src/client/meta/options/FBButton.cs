/*
 * Answers the base class from the Facebook controller and hands that UpdateSynchedStatus as the
 * callback for both login and logout. Without a controller the player counts as signed out, and
 * SignIn and SignOut do nothing.
 */
using Zorth.Client.Social.Friendships;

namespace Zorth.Client.Meta.Options;

/// <summary>Links the account to the player's one at Facebook.</summary>
public sealed class FBButton : SignInButton
{
    protected override bool IsAvailable => FaceBookController.HasNetwork && !Market.IsChina;

    protected override string TokenKey => "FACE_BOOK_TOKEN";

    protected override bool IsSignedIn => FaceBookController.Instance?.IsLoggedIn == true;

    protected override string SignOutQuestion => "MI_FACEBOOK_LOGOUT";

    protected override void SignIn() => FaceBookController.Instance?.Login(UpdateSynchedStatus);

    protected override void SignOut() => FaceBookController.Instance?.Logout(UpdateSynchedStatus);
}
