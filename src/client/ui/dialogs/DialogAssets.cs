using System.Runtime.CompilerServices;
using Zorth.Engine;

namespace Zorth.UI;

/// <summary>
/// The dialogs of the game by name. Each is built from its template, NAME.xml below content/templates, when it is first
/// asked for, and then waits inactive below this object. A name without a template gives null.
/// </summary>
public sealed class DialogAssets : SingletonBehaviour<DialogAssets>
{
    private readonly Dictionary<string, SceneObject?> m_dialogs = [];

    public SceneObject? Shop => Get();
    public SceneObject? ItemInfoDialog => Get();
    public SceneObject? PerkInfoDialog => Get();
    public SceneObject? ConfirmationDialog => Get();
    public SceneObject? GenericConfirmationDialog => Get();
    public SceneObject? PlayerInfoDialog => Get();
    public SceneObject? BuyMissingResourcesDialog => Get();
    public SceneObject? BuyMissingCurrencyDialog => Get();
    public SceneObject? BuySkinDialog => Get();
    public SceneObject? BuyShipDialog => Get();
    public SceneObject? UpgradeShipDialog => Get();
    public SceneObject? CaptainLevelUpDialog => Get();
    public SceneObject? CaptainJourneyDialog => Get();
    public SceneObject? GuildInfoDialog => Get();
    public SceneObject? OutOfPearlsDialog => Get();
    public SceneObject? BoxOpeningDialog => Get();
    public SceneObject? GuildMemberDialog => Get();
    public SceneObject? OfferDialog => Get();
    public SceneObject? NewSeasonDialog => Get();
    public SceneObject? SeasonRewardDialog => Get();
    public SceneObject? WelcomeToTopLeagueDialog => Get();
    public SceneObject? SurveyDialog => Get();
    public SceneObject? LeaderboardsDialog => Get();
    public SceneObject? QuestsDialog => Get();
    public SceneObject? CalendarDialog => Get();
    public SceneObject? ItemLevelUpDialog => Get();
    public SceneObject? ItemEvolvedDialog => Get();
    public SceneObject? SubscriptionRewardDialog => Get();
    public SceneObject? ScrapItemDialog => Get();
    public SceneObject? PieceInfoDialog => Get();
    public SceneObject? ScrapResultDialog => Get();
    public SceneObject? ItemCombinedDialog => Get();
    public SceneObject? IntroducingSeasonsDialog => Get();
    public SceneObject? ResourceInfoDialog => Get();
    public SceneObject? CannotFleetUpDialog => Get();
    public SceneObject? SubscriptionInfoDialog => Get();
    public SceneObject? UnknownItemInfoDialog => Get();
    public SceneObject? MissingEvolutionRequirementsDialog => Get();
    public SceneObject? SearchPlayerDialog => Get();
    public SceneObject? ShipyardErrorDialog => Get();
    public SceneObject? MapUnlockedDialog => Get();
    public SceneObject? GachaBoxInfoDialog => Get();
    public SceneObject? BattleInfoDialog => Get();
    public SceneObject? ForcedInputNameDialog => Get();
    public SceneObject? WatchReplayDialog => Get();
    public SceneObject? GuildQuestDialog => Get();
    public SceneObject? TopContributorsDialog => Get();
    public SceneObject? RewardDialog => Get();
    public SceneObject? BonusRaffleDialog => Get();
    public SceneObject? ShareReplayDialog => Get();
    public SceneObject? RivalryEndedDialog => Get();
    public SceneObject? LobbyInviteDialog => Get();
    public SceneObject? BuySubscriptionDialog => Get();
    public SceneObject? DebugBattleTVDialog => Get();
    public SceneObject? LobbyOptionsDialog => Get();
    public SceneObject? CheatPlayerDataDialog => Get();
    public SceneObject? EventInfoDialog => Get();
    public SceneObject? EventDialog => Get();
    public SceneObject? BattleMenu => Get();
    public SceneObject? EventShopDialog => Get();
    public SceneObject? EventShopRefillDialog => Get();
    public SceneObject? EventTopRewardsDialog => Get();
    public SceneObject? FeatureLockedDialog => Get();
    public SceneObject? ShipLevelUpDialog => Get();
    public SceneObject? ShipRefundDialog => Get();
    public SceneObject? TalentHurryDialog => Get();
    public SceneObject? NewShipDialog => Get();
    public SceneObject? ShipPieceShopDialog => Get();
    public SceneObject? GuildJoinThrottledDialog => Get();
    public SceneObject? OptionsDialog => Get();
    public SceneObject? IAPSaleDialog => Get();
    public SceneObject? CheatPlayerBaseXPDialog => Get();
    public SceneObject? GDPRConsentDialog => Get();
    public SceneObject? CurrencyBalanceDialog => Get();
    public SceneObject? GuildBoostDialog => Get();

    public SceneObject? Get([CallerMemberName] string name = "")
    {
        if (m_dialogs.TryGetValue(name, out var dialog))
            return dialog;
        return m_dialogs[name] = Make(name, name);
    }

    private SceneObject? Make(string template, string? name = null)
    {
        if (Content.Load<SceneObject>(template)?.CopyDetached(name) is not { } dialog)
            return null;
        dialog.Active = false;
        dialog.SetParent(Object);
        return dialog;
    }

    /// <summary>One more of a dialog that is in use, as empty as that was at first.</summary>
    internal static SceneObject MakeAnother(SceneObject dialog) =>
        Instance is { } me && me.m_dialogs.FirstOrDefault(entry => entry.Value == dialog).Key is { } name && me.Make(name) is { } another
            ? another : throw new InvalidOperationException($"{dialog} is shown already, and has no template");

    /// <summary>The dialog by its name, for a class's Create; throws if it has no template.</summary>
    public static SceneObject Require(string name) =>
        (Instance ?? throw new InvalidOperationException("This scene has no dialogs")).Get(name)
        ?? throw new InvalidOperationException($"There is no template \"{name}\"");
}
