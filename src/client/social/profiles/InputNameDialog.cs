using System.Collections;
using Zorth.Client.Accounts;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Platform;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Prices;
using Zorth.Rules.Tables;

namespace Zorth.Client.Social.Profiles;

/// <summary>Lets the player choose a name. The server checks while the player types whether it is free. A new player's first name costs nothing.</summary>
public sealed class InputNameDialog : Dialog
{
    /// <summary>Seconds after the last key until the server is asked.</summary>
    private const float CheckPause = 1;

    [Bound] private Image m_background = null!;
    [Bound] private InputField m_input = null!;
    [Bound] private TextLocalizer m_errorText = null!;
    [Bound] private ControlGroup m_button = null!;
    [Bound] private PriceLabel m_price = null!;
    [Bound] private TextLocalizer m_title = null!;
    [Bound] private SceneObject m_close = null!;
    [Bound] private RealNameRegistrationDialog m_realNameRegistrationDialog = null!;
    private int m_minLength;
    private bool m_done;
    private bool m_isSubmitted;
    private bool m_force;
    private float m_checkDelay;
    private Routine? m_routine;

    public static InputNameDialog Create(bool force)
    {
        var dialog = GetInstance<InputNameDialog>(DialogAssets.Require("ForcedInputNameDialog"));
        dialog.Prepare(force);
        return dialog;
    }

    /// <summary>Asks for a new player's first name.</summary>
    [Door("name")]
    private static void Ask() => Create(true).Show();

    /// <param name="force">Whether the player must choose a name, which then costs nothing. Otherwise the dialog can be closed.</param>
    public void Prepare(bool force)
    {
        m_force = force;
        m_title.TextID = force ? "MT_SELECT_NAME" : "MB_CHANGE_NAME";
        m_close.Active = m_price.Object.Active = !force;
    }

    private static bool IsTutorial => PlayedMap.MapData?.Type == MapType.Type.TUTORIAL;

    private Price GetPrice() => new(ResourceType.Type.HC,
        m_force || NameChange.IsSame(PlayerName.Name, m_input.Text) || ZorthResources.Get(ResourceType.Type.SC_NAME_CHANGE) >= 1
            ? 0
            : NameChange.Price);

    protected override void OnCreate()
    {
        m_input.Limit = StaticData.GetConfigInt("PLAYER_NAME_MAXLEN");
        m_minLength = StaticData.GetConfigInt("PLAYER_NAME_MINLEN");
        m_background.Sprite = Content.Load<Sprite>(StaticData.GetConfigStringOrDefault("NAME_CHANGE_BACKGROUND", "offers/offer_background2") ?? "");
        m_input.IsOnlyField = true;
        m_input.Submitted.Add(_ => Submit());
        // No space at the start or beside another: the player may still be pressing the space bar, which fires in a battle.
        m_input.Filter = (text, at, c) => NameCharactersRow.IsAllowed(c) && (c != ' ' || at > 0 && text[at - 1] != ' ' && text.ElementAtOrDefault(at) != ' ') ? c : '\0';
    }

    /// <summary>The typed name without needless spaces.</summary>
    private string TypedName => NameChange.RemoveExtraSpaces(m_input.Text);

    protected override void OnEnable()
    {
        m_done = false;
        m_errorText.Object.Active = false;
        UIUtils.SetInteractable(m_button, false);
        this.Listen(AccountController.OnNameChecked, OnUserNameAvailability);
        this.Listen(AccountController.OnNameSet, OnSetNameResult);
        m_checkDelay = 0;
        // After a visit to the shop, for pearls, the typed name is still there.
        if (IsBeingRestored)
            OnValueChange(m_input.Text);
        else
            m_input.Text = IsTutorial ? string.Concat(PlayerName.Guess().Where(NameCharactersRow.IsAllowed).Take(m_input.Limit)) : "";
        m_checkDelay = CheckPause;
        ShowPrice();
        m_input.Activate();
        // So that typing replaces the proposed name.
        m_input.SelectAll();
    }

    public void OnValueChange(string value)
    {
        m_routine?.Stop();
        m_isSubmitted = false;
        if (!IsOn)
            return;
        if (TypedName.Length < m_minLength)
        {
            ShowMessage("MI_SELECT_NAME_TOO_SHORT", ZorthColors.red, false);
            // No error while the field is empty.
            m_errorText.Object.Active = value.Length > 0;
            return;
        }
        // The server's last reply was about another name.
        m_errorText.Object.Active = false;
        UIUtils.SetInteractable(m_button, false);
        ShowPrice();
        m_routine = StartRoutine(Check());
    }

    private void ShowPrice() => m_price.Prepare(GetPrice(), overrideColor: true, showZeroAsFree: true);

    private void ShowMessage(string textId, Colour colour, bool canGoOn)
    {
        m_errorText.Object.Active = true;
        m_errorText.TextID = textId;
        m_errorText.Text.Colour = colour;
        UIUtils.SetInteractable(m_button, canGoOn);
    }

    private IEnumerator Check()
    {
        if (m_checkDelay > 0)
            yield return Wait.Seconds(m_checkDelay);
        if (!m_done)
            AccountController.CheckName(TypedName);
    }

    /// <summary>Called for Enter. If the name costs nothing, takes it at once, or as soon as the server has found it free.</summary>
    private void Submit()
    {
        if (GetPrice().Value > 0)
            return;
        m_isSubmitted = true;
        if (m_button.Interactable)
            Done();
    }

    public void SetAvailability(bool available)
    {
        if (available)
        {
            ShowMessage("MI_SELECT_NAME_OK", Colour.White, true);
            if (m_isSubmitted)
                Done();
        }
        else
        {
            ShowMessage("MI_SELECT_NAME_TAKEN", ZorthColors.red, false);
            // Enter has deactivated the field.
            m_input.Activate();
        }
    }

    private void OnUserNameAvailability(UserNameAvailability msg)
    {
        if (m_done)
            return;
        SetAvailability(msg.is_available);
        if (msg.errorSpecified && msg.error == NameError.Error.THROTTLED)
            m_routine = StartRoutine(Check());
    }

    public void Done()
    {
        m_isSubmitted = false;
        if (IsTutorial || ZorthResources.Get(ResourceType.Type.SC_NAME_CHANGE) != 0 || GetPrice().Value == 0)
            m_routine = StartRoutine(SendName(0));
        else if (PaymentServices.IsPaymentServicesActApplicable)
            ConfirmPayment();
        else
            Pay();
    }

    private void Pay() => ZorthResources.Spend(() => m_routine = StartRoutine(SendName(0)), null, GetPrice());

    private void ConfirmPayment()
    {
        var dialog = ConfirmationDialog.Create();
        dialog.SetTitle("MB_CHANGE_NAME");
        dialog.SetText("MI_ARE_YOU_SURE");
        dialog.SetButtonText("MB_CHANGE_NAME");
        dialog.Price?.Prepare(m_price);
        dialog.ShowPrice(true);
        dialog.SetOk(() =>
        {
            dialog.Close();
            Pay();
        });
        dialog.Show();
    }

    private IEnumerator SendName(float delay)
    {
        UIUtils.SetInteractable(m_button, false);
        if (delay > 0)
            yield return Wait.Seconds(delay);
        if (Market.IsChina)
            m_realNameRegistrationDialog.Register(TypedName);
        else
            AccountController.SetName(TypedName);
    }

    /// <summary>Disables the text field while another part of the dialog covers it.</summary>
    internal void CoverName(bool isCovered) => m_input.Interactable = !isCovered;

    public override void Popped() => m_realNameRegistrationDialog.Forget();

    private void OnSetNameResult(SetNameResult msg)
    {
        if (!msg.success)
        {
            SetAvailability(false);
            if (msg.errorSpecified && msg.error == NameError.Error.THROTTLED)
                m_routine = StartRoutine(SendName(1));
            return;
        }
        m_done = true;
        if (IsTutorial)
        {
            PlayedMap.Exit();
        }
        else if (PlayedMap.IsHub)
        {
            PlayerName.Name = TypedName;
            Pop();
        }
    }
}
