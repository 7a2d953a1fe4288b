using Zorth.Client.Accounts;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;

namespace Zorth.Client.Social.Profiles;

/// <summary>
/// Asks for the player's identity, which is required in China, and sends it with the chosen name. It is a part of the <see cref="InputNameDialog"/>
/// and covers that. What the player types here is sent to the server only: it is never stored or logged.
/// </summary>
public sealed class RealNameRegistrationDialog : Dialog
{
    private const int IdentityNumberLength = 18, ShortestPhoneNumber = 4;

    [Bound] private InputNameDialog m_inputNameDialog = null!;
    [Bound] private InputField m_realNameInput = null!;
    [Bound] private InputField m_identityNumberInput = null!;
    [Bound] private InputField m_phoneNumberInput = null!;
    [Bound] private SceneObject m_realNameError = null!;
    [Bound] private SceneObject m_identityNumberError = null!;
    [Bound] private SceneObject m_phoneNumberError = null!;
    [Bound] private ControlGroup m_button = null!;
    private string m_userName = "";
    private bool m_realNameTouched, m_identityNumberTouched, m_phoneNumberTouched;

    protected override void OnCreate()
    {
        (m_realNameInput.Limit, m_identityNumberInput.Limit, m_phoneNumberInput.Limit) = (50, IdentityNumberLength, 15);
        m_identityNumberInput.Filter = (_, _, c) => char.IsNumber(c) || c is 'x' or 'X' ? c : '\0';
        m_phoneNumberInput.Filter = (_, _, c) => char.IsNumber(c) || c == '+' ? c : '\0';
    }

    /// <summary>Opens the dialog for a name that the server has found free.</summary>
    public void Register(string userName)
    {
        Object.Active = true;
        Prepare(userName);
    }

    public void Prepare(string userName)
    {
        m_userName = userName;
        UpdateButton();
    }

    protected override void OnEnable()
    {
        this.Listen(AccountController.OnNameSet, OnSetNameResult);
        m_inputNameDialog.CoverName(true);
        m_realNameInput.Activate();
    }

    protected override void OnDisable() => m_inputNameDialog.CoverName(false);

    /// <summary>Clears all fields. Called when the choice of a name is over: until then they stay, in case the player has to choose another name.</summary>
    public void Forget()
    {
        m_realNameInput.Text = m_identityNumberInput.Text = m_phoneNumberInput.Text = "";
        m_realNameTouched = m_identityNumberTouched = m_phoneNumberTouched = false;
        m_realNameError.Active = m_identityNumberError.Active = m_phoneNumberError.Active = false;
        Object.Active = false;
        UpdateButton();
    }

    public void OnRealNameChanged(string value)
    {
        m_realNameTouched = true;
        m_realNameError.Active = value.Length == 0;
        UpdateButton();
    }

    public void OnIdentityNumberChanged(string value)
    {
        m_identityNumberTouched = true;
        m_identityNumberError.Active = value.Length != IdentityNumberLength;
        UpdateButton();
    }

    public void OnPhoneNumberChanged(string value)
    {
        m_phoneNumberTouched = true;
        m_phoneNumberError.Active = value.Length < ShortestPhoneNumber;
        UpdateButton();
    }

    private void UpdateButton() => UIUtils.SetInteractable(m_button, m_realNameTouched && m_identityNumberTouched && m_phoneNumberTouched
        && !m_realNameError.Active && !m_identityNumberError.Active && !m_phoneNumberError.Active);

    public void Submit()
    {
        UIUtils.SetInteractable(m_button, false);
        AccountController.SetName(m_userName, m_realNameInput.Text, m_identityNumberInput.Text, m_phoneNumberInput.Text);
    }

    /// <summary>Closes this dialog. The one below shows what was wrong with the name, or closes too.</summary>
    private void OnSetNameResult(SetNameResult message) => Object.Active = false;
}
