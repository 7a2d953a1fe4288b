/*
 * Turns the quest state held by QuestsController into what the page shows. Prepare runs when the
 * page is enabled and again on either of two change events. It works out which kind of boost is in
 * use, then calls ShowFreeBoost and fills one GuildBoost entry per row of the static table. The
 * buttons only call QuestsController, so the page changes when that raises its events or when the
 * free boost's timer runs out.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Rules.Tables;
using Boost = Zorth.Data.GuildQuestBoostType.Type;

namespace Zorth.Client.Social.Guilds;

/// <summary>The page for boosts of the guild's quests: the free one of the day, the active ones, and those that can be bought for the player or the whole guild.</summary>
public sealed class GuildBoostsView : ViewGuildTab
{
    /// <summary>
    /// Bits of disabled_boost_flags. CycleBoostState adds 1 and masks with AllOff, so the flags go
    /// 0, 1 (normal off), 2 (big off), 3 (both off) and back to 0.
    /// </summary>
    private const uint NormalOff = 1, BigOff = 2, AllOff = NormalOff | BigOff;

    [Bound] private SceneObject m_guildBoostPrefab = null!;
    [Bound] private SceneObject m_guildBoostsRoot = null!;
    [Bound] private ControlGroup m_freeBoostButton = null!;
    [Bound] private CountdownTimer m_freeBoostTimer = null!;
    [Bound] private SceneObject m_freeBoostClaimText = null!;
    [Bound] private ControlGroup m_cycleBoostsStateButton = null!;
    [Bound] private TextLocalizer m_boostButtonTitle = null!;
    [Bound] private ControlGroup m_normalBoostGroup = null!;
    [Bound] private ControlGroup m_bigBoostGroup = null!;
    [Bound] private TextLocalizer m_blows = null!;

    protected override void OnCreate() => m_freeBoostTimer.OnReachedZero.AddListener(ShowFreeBoost);

    protected override void OnEnable()
    {
        base.OnEnable();
        this.Listen(QuestsController.OnQuestBoostsChanged, Prepare);
        this.Listen(QuestsController.OnChanged, Prepare);
        Prepare();
    }

    protected override void OnDisable()
    {
        base.OnDisable();
        GuildUI.ClearBoostsNotification();
    }

    private void Prepare()
    {
        var state = QuestsController.GuildQuestState;
        // Without a state the counts and flags are all 0, so no boost counts as in use and the
        // button that cycles the flags is disabled.
        var (normal, big, off) = ((int)(state?.active_normal_boosts ?? 0), (int)(state?.active_big_boosts ?? 0), state?.disabled_boost_flags ?? 0);
        m_boostButtonTitle.TextID = (off & AllOff) == AllOff ? "MI_BOOSTS_OFF" : "MB_ACTIVE";
        // Big boosts are used before normal ones.
        var isBig = big > 0 && (off & BigOff) == 0;
        // At most one kind is in use. With 4 normal and 2 big boosts and no flags set, isBig is
        // true and the text gets 2. With BigOff set, isNormal is true and it gets 4.
        var isNormal = normal > 0 && (off & NormalOff) == 0 && !isBig;
        m_normalBoostGroup.Object.Active = (off & NormalOff) == 0;
        m_bigBoostGroup.Object.Active = (off & BigOff) == 0;
        UIUtils.SetInteractable(m_normalBoostGroup, isNormal);
        UIUtils.SetInteractable(m_bigBoostGroup, isBig);
        UIUtils.SetInteractable(m_cycleBoostsStateButton, state != null);
        m_blows.SetTextAndArguments(isBig || isNormal ? "MI_BOOST_BLOWS" : "MI_BOOST_CALM", new LocalizedText(isBig ? "BOOST_BIG_SINGLE" : "BOOST_NORMAL_SINGLE"), isBig ? big : normal);
        ShowFreeBoost();
        var rows = StaticData.GuildQuestBoosts;
        for (var i = 0; i < rows.Count; i++)
        {
            var row = rows[i];
            // Entries are reused by index, so repeated calls don't add copies. Each entry also has
            // to keep its row, because GuildBoost notices a claim by comparing its last gift with
            // the new one for the same row.
            var entry = (i < m_guildBoostsRoot.Children.Count ? m_guildBoostsRoot.Children[i] : m_guildBoostPrefab.Copy(m_guildBoostsRoot)).Require<GuildBoost>();
            entry.Object.Active = true;
            entry.Prepare(row, row.Type switch { Boost.NORMAL_SINGLE => normal, Boost.BIG_SINGLE => big, _ => 0 }, state?.claimable_boosts.Find(boost => boost.type == row.Type));
        }
    }

    private void ShowFreeBoost()
    {
        var isReady = QuestsController.IsFreeBoostReady;
        UIUtils.SetInteractable(m_freeBoostButton, isReady);
        // The timer takes the place of this text, and only if there is a state. The null-forgiving
        // access to GuildQuestState below relies on that.
        m_freeBoostClaimText.Active = isReady || QuestsController.GuildQuestState == null;
        m_freeBoostTimer.Object.Active = !m_freeBoostClaimText.Active;
        if (m_freeBoostTimer.Object.Active && m_freeBoostTimer.TargetFrame != QuestsController.GuildQuestState!.free_boost_frame)
            m_freeBoostTimer.TargetFrame = QuestsController.GuildQuestState.free_boost_frame;
    }

    public void ClaimFreeBoost() => QuestsController.ClaimQuestBoost(Boost.NORMAL_SINGLE, null, true);

    /// <summary>Disables the next kind of boost, or enables all again.</summary>
    public void CycleBoostState() => QuestsController.DisableBoosts(((QuestsController.GuildQuestState?.disabled_boost_flags ?? 0) + 1) & AllOff);
}
