/*
 * Switches between a sign-in and a sign-out view according to the status of
 * SignInWithAppleController, when enabled and at each status change.
 */
using Zorth.Client.Social.Friendships;
using Zorth.Engine;

namespace Zorth.Client.Meta.Options;

/// <summary>Links the account to the player's Apple account. Hidden on other platforms.</summary>
public sealed class SignInWithAppleButton : Behaviour
{
    [Bound] private SceneObject m_signInView = null!;
    [Bound] private SceneObject m_signOutView = null!;

    protected override void OnCreate()
    {
        Object.Active = SignInWithAppleController.IsSiwaAvailable();
        // The event's argument is ignored, because Show reads the status from the controller
        // itself.
        this.Listen(SignInWithAppleController.StatusChanged, _ => Show());
    }

    protected override void OnEnable() => Show();

    private void Show()
    {
        // Without a controller the status is null, which isn't LOGGED_IN, so the sign-in view is
        // shown.
        m_signOutView.Active = SignInWithAppleController.Instance?.Status == SignInWithAppleController.State.LOGGED_IN;
        m_signInView.Active = !m_signOutView.Active;
    }

    public void LoginClick() => SignInWithAppleController.Instance?.Login();

    public void LogoutClick() => SignInWithAppleController.Instance?.Logout();
}
