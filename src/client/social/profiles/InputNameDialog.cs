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

/// <summary>The player chooses a name. While typing, the server is asked whether it is free; a new captain's first name costs nothing.</summary>
public sealed class InputNameDialog : Dialog
{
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

    /// <summary>A new captain's first name.</summary>
    [Door("name")]
    private static void Ask() => Create(true).Show();

    /// <param name="force">A name is needed, which costs nothing; otherwise the captain has one and may keep it.</param>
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
        m_input.IsOnlyOne = true;
        m_input.Submitted.Add(_ => Submit());
        // Whoever has just fired goes on pressing the space bar for a moment.
        m_input.Filter = (_, at, c) => NameCharactersRow.IsAllowed(c) && (at > 0 || c != ' ') ? c : '\0';
    }

    /// <summary>A space at the end, before the next word comes, is no part of it.</summary>
    private string Chosen => m_input.Text.Trim();

    protected override void OnEnable()
    {
        m_done = false;
        m_errorText.Object.Active = false;
        UIUtils.SetInteractable(m_button, false);
        this.Listen(AccountController.OnNameChecked, OnUserNameAvailability);
        this.Listen(AccountController.OnNameSet, OnSetNameResult);
        m_checkDelay = 0;
        // Whoever went to get pearls for a name finds it as it was.
        if (IsBeingRestored)
            OnValueChange(m_input.Text);
        else
            m_input.Text = IsTutorial ? string.Concat((PlayerName.SuggestedName ?? "").Where(NameCharactersRow.IsAllowed)) : "";
        m_checkDelay = CheckPause;
        ShowPrice();
        m_input.Activate();
        // Whoever wants another name than the proposed one just types.
        m_input.SelectAll();
    }

    public void OnValueChange(string value)
    {
        m_routine?.Stop();
        m_isSubmitted = false;
        if (!IsOn)
            return;
        if (value.Trim().Length < m_minLength)
        {
            Tell("MI_SELECT_NAME_TOO_SHORT", ZorthColors.red, false);
            // Who hasn't written anything has done nothing wrong.
            m_errorText.Object.Active = value.Length > 0;
            return;
        }
        // The last word was on another name.
        m_errorText.Object.Active = false;
        UIUtils.SetInteractable(m_button, false);
        ShowPrice();
        m_routine = StartRoutine(Check());
    }

    private void ShowPrice() => m_price.Prepare(GetPrice(), overrideColor: true, showZeroAsFree: true);

    private void Tell(string textId, Colour colour, bool canGoOn)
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
            AccountController.CheckName(Chosen);
    }

    /// <summary>Enter takes the name at once, or as soon as the server says that it is free, if it costs nothing.</summary>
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
            Tell("MI_SELECT_NAME_OK", Colour.White, true);
            if (m_isSubmitted)
                Done();
        }
        else
        {
            Tell("MI_SELECT_NAME_TAKEN", ZorthColors.red, false);
            // Enter ended the typing; now it goes on.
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
            AskForMoney();
        else
            Pay();
    }

    private void Pay() => ZorthResources.Spend(() => m_routine = StartRoutine(SendName(0)), null, GetPrice());

    private void AskForMoney()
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
            m_realNameRegistrationDialog.Register(Chosen);
        else
            AccountController.SetName(Chosen);
    }

    /// <summary>While another part of the dialog covers the name, nothing is typed there.</summary>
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
            PlayerName.Name = Chosen;
            Pop();
        }
    }
}
