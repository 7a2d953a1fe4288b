using Zorth.Client.Accounts;
using Zorth.Client.Platform;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Tables;
using Boost = Zorth.Data.GuildQuestBoostType.Type;

namespace Zorth.Client.Social.Guilds;

/// <summary>Shows one kind of boost, with a button that buys it, or claims it if somebody has given one to the player.</summary>
public sealed class GuildBoost : Behaviour
{
    /// <summary>For so many seconds after a claim nothing can be bought, so that a double click doesn't pay for another one.</summary>
    private const float Pause = 3;

    [Bound] private TextLocalizer m_name = null!;
    [Bound] private TextLocalizer m_description = null!;
    [Bound] private TextLocalizer m_count = null!;
    [Bound] private Image m_ground = null!;
    [Bound] private Image m_icon = null!;
    [Bound] private TextLocalizer m_youHaveText = null!;
    [Bound] private TextLocalizer m_giftedByText = null!;
    [Bound] private SceneObject m_tokensGroup = null!;
    [Bound] private PriceLabel m_guildTokens = null!;
    [Bound] private SceneObject m_claimButton = null!;
    [Bound] private ControlGroup m_buyButton = null!;
    [Bound] private PriceLabel m_buyButtonPrice = null!;
    [Bound] private Label m_timer = null!;

    /// <summary>Whether the player is asked before a purchase. Off if this object is in the dialog that asks.</summary>
    [Bound] private bool m_showConfirmationPopup = true;
    private GuildQuestBoostRow m_row = null!;
    private ClaimableQuestBoost? m_claimableBoost;
    private int m_currentBoostsCount;
    private float m_delayRemaining;

    /// <summary>Whether the boost is for the whole guild.</summary>
    private static bool IsForAll(Boost type) => type is Boost.NORMAL_GUILD or Boost.BIG_GUILD;

    private static uint? TokensOf(Boost? type) => type is { } parent ? StaticData.GuildQuestBoosts.Single(row => row.Type == parent).GuildTokens : null;

    /// <param name="count">For how many battles such boosts are active already.</param>
    /// <param name="gift">The boost that somebody has given to the player, if any.</param>
    public void Prepare(GuildQuestBoostRow row, int count, ClaimableQuestBoost? gift)
    {
        var isGuild = GroupController.Instance?.GuildInfo != null;
        // The gift has just been claimed.
        if (gift == null && m_claimableBoost != null && m_row == row)
            m_delayRemaining = Pause;
        (m_row, m_currentBoostsCount, m_claimableBoost) = (row, count, gift);
        m_name.SetTextAndArguments(row.Name);
        m_description.SetTextAndArguments(row.Description, row.Amount);
        m_count.SetArguments(row.Amount);
        UIUtils.SetSprite(m_ground, $"people/boost{(int)row.Type}");
        UIUtils.SetSprite(m_icon, row.Type switch { Boost.NORMAL_SINGLE => "guild/boat5", Boost.BIG_SINGLE => "guild/boat3", Boost.NORMAL_GUILD => "people/flotilla2", _ => "people/flotilla4" });
        var tokens = gift != null ? TokensOf(row.ParentType) : row.GuildTokens;
        m_tokensGroup.Active = tokens > 0;
        if (tokens is { } extra)
            m_guildTokens.Prepare(extra, ResourceType.Type.SC_GUILD, gain: true, overrideColor: true);
        m_buyButtonPrice.Prepare(row.BuyPrice, row.BuyCurrency, overrideColor: true, showZeroAsFree: true);
        m_youHaveText.Object.Parent!.Active = isGuild && gift == null && !IsForAll(row.Type) && count > 0;
        m_youHaveText.SetArguments(count);
        m_giftedByText.Object.Parent!.Active = gift != null;
        if (gift != null)
            m_giftedByText.SetArguments(NameOf(gift));
        m_claimButton.Active = gift != null;
        m_buyButton.Object.Active = gift == null;
        ShowPause();
    }

    private static string NameOf(ClaimableQuestBoost gift)
    {
        var name = KnownPlayers.KnownUserNames.GetValueOrDefault(gift.sender) ?? gift.sender_info?.name ?? GroupController.Instance?.GuildInfo?.members.Find(member => member.id == gift.sender)?.name;
        if (name != null)
            return name;
        Log.Error("Failed to find info for gifter of boost");
        return Localization.Instance.Get("MT_ERROR");
    }

    private void ShowPause()
    {
        var waits = m_delayRemaining > 0;
        m_timer.Object.Active = waits;
        m_buyButtonPrice.Object.Active = !waits;
        m_timer.Text = $"{MathF.Ceiling(m_delayRemaining):0}";
        UIUtils.SetInteractable(m_buyButton, !waits && GroupController.Instance?.GuildInfo != null && QuestsController.GuildQuestState != null);
    }

    protected override void OnUpdate()
    {
        if (m_delayRemaining <= 0)
            return;
        m_delayRemaining -= GameTime.Delta;
        ShowPause();
    }

    /// <summary>Shows the boosts and the tokens that come with them flying to where their numbers are shown.</summary>
    private void AnimateGain(uint? tokens)
    {
        EffectController.Instance?.Spawn(m_row.Type, CanvasCameras.ToScreen(m_icon.Transform.Position, null), m_row.Amount);
        if (tokens is { } extra)
            EffectController.Instance?.Spawn(ResourceType.Type.SC_GUILD, CanvasCameras.ToScreen(m_guildTokens.Transform.Position, null), extra);
    }

    public void Claim()
    {
        if (m_claimableBoost is not { } gift)
            return;
        AnimateGain(TokensOf(m_row.ParentType));
        QuestsController.ClaimQuestBoost(m_row.Type, gift, false);
    }

    public void Buy()
    {
        if (PaymentServices.IsPaymentServicesActApplicable && m_showConfirmationPopup)
        {
            GuildBoostDialog.Create(m_row, m_currentBoostsCount, m_claimableBoost).Show();
            return;
        }
        QuestsController.BuyQuestBoost(m_row.Type, () =>
        {
            if (!m_showConfirmationPopup)
                GetInParents<Dialog>()?.Pop();
            AnimateGain(m_row.GuildTokens);
        });
    }
}
