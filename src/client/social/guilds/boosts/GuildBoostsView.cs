using Zorth.Client.Accounts;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Rules.Tables;
using Boost = Zorth.Data.GuildQuestBoostType.Type;

namespace Zorth.Client.Social.Guilds;

/// <summary>Winds for the guild's quests: the free one of the day, those that blow, and those to buy for oneself or for all.</summary>
public sealed class GuildBoostsView : ViewGuildTab
{
    private const uint FairOff = 1, StormOff = 2, AllOff = FairOff | StormOff;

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
        var (normal, big, off) = ((int)(state?.active_normal_boosts ?? 0), (int)(state?.active_big_boosts ?? 0), state?.disabled_boost_flags ?? 0);
        m_boostButtonTitle.TextID = (off & AllOff) == AllOff ? "MI_BOOSTS_OFF" : "MB_ACTIVE";
        // The stronger wind blows first.
        var storms = big > 0 && (off & StormOff) == 0;
        var fair = normal > 0 && (off & FairOff) == 0 && !storms;
        m_normalBoostGroup.Object.Active = (off & FairOff) == 0;
        m_bigBoostGroup.Object.Active = (off & StormOff) == 0;
        UIUtils.SetInteractable(m_normalBoostGroup, fair);
        UIUtils.SetInteractable(m_bigBoostGroup, storms);
        UIUtils.SetInteractable(m_cycleBoostsStateButton, state != null);
        m_blows.SetTextAndArguments(storms || fair ? "MI_BOOST_BLOWS" : "MI_BOOST_CALM", new LocalizedText(storms ? "BOOST_BIG_SINGLE" : "BOOST_NORMAL_SINGLE"), storms ? big : normal);
        ShowFreeBoost();
        var rows = StaticData.GuildQuestBoosts;
        for (var i = 0; i < rows.Count; i++)
        {
            var row = rows[i];
            var entry = (i < m_guildBoostsRoot.Children.Count ? m_guildBoostsRoot.Children[i] : m_guildBoostPrefab.Copy(m_guildBoostsRoot)).Require<GuildBoost>();
            entry.Object.Active = true;
            entry.Prepare(row, row.Type switch { Boost.NORMAL_SINGLE => normal, Boost.BIG_SINGLE => big, _ => 0 }, state?.claimable_boosts.Find(boost => boost.type == row.Type));
        }
    }

    private void ShowFreeBoost()
    {
        var isReady = QuestsController.IsFreeBoostReady;
        UIUtils.SetInteractable(m_freeBoostButton, isReady);
        m_freeBoostClaimText.Active = isReady || QuestsController.GuildQuestState == null;
        m_freeBoostTimer.Object.Active = !m_freeBoostClaimText.Active;
        if (m_freeBoostTimer.Object.Active && m_freeBoostTimer.TargetFrame != QuestsController.GuildQuestState!.free_boost_frame)
            m_freeBoostTimer.TargetFrame = QuestsController.GuildQuestState.free_boost_frame;
    }

    public void ClaimFreeBoost() => QuestsController.ClaimQuestBoost(Boost.NORMAL_SINGLE, null, true);

    public void CycleBoostState() => QuestsController.DisableBoosts(((QuestsController.GuildQuestState?.disabled_boost_flags ?? 0) + 1) & AllOff);
}
