using Zorth.Client.Ui;
using Zorth.Engine;

namespace Zorth.Client.Meta.Options;

/// <summary>Base of buttons that sign the player in to another service or out of it, and show whether the account is linked. Hidden if the platform doesn't have the service.</summary>
public abstract class SignInButton : Behaviour
{
    [Bound] private SceneObject m_synchedText = null!;
    [Bound] private SceneObject m_notSynchedText = null!;
    [Bound] private TextLocalizer m_buttonText = null!;
    [Bound] private Sprite m_icon = null!;

    protected abstract bool IsAvailable { get; }

    /// <summary>The key of the preference that exists while the account is linked.</summary>
    protected abstract string TokenKey { get; }

    protected abstract bool IsSignedIn { get; }

    protected override void OnCreate() => Object.Active = IsAvailable;

    protected override void OnEnable() => UpdateSynchedStatus();

    /// <summary>Updates the text when the login service has linked the account, which takes some time after the sign-in.</summary>
    protected override void OnUpdate()
    {
        if (m_synchedText.Active != ZorthPrefs.HasKey(TokenKey))
            UpdateSynchedStatus();
    }

    public void UpdateSynchedStatus()
    {
        m_synchedText.Active = ZorthPrefs.HasKey(TokenKey);
        m_notSynchedText.Active = !m_synchedText.Active;
        m_buttonText.TextID = IsSignedIn ? "MB_LOGOUT" : "MB_LOGIN";
    }

    public void OnClick()
    {
        if (IsSignedIn)
            AskToSignOut();
        else
            SignIn();
    }

    protected abstract void SignIn();

    protected abstract void SignOut();

    protected abstract string SignOutQuestion { get; }

    private void AskToSignOut()
    {
        var dialog = ConfirmationDialog.Create();
        dialog.SetTitle("MB_LOGOUT");
        dialog.SetTitleIcon(m_icon);
        dialog.SetText(SignOutQuestion);
        dialog.SetButtonText("MB_LOGOUT");
        dialog.SetOk(() =>
        {
            SignOut();
            dialog.Pop();
        });
        dialog.Show();
    }
}
