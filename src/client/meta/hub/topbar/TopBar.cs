using System.Collections;
using System.Globalization;
using Zorth.Client.Accounts;
using Zorth.Client.Items;
using Zorth.Client.Social.Fleets;
using Zorth.Client.Social.Guilds;
using Zorth.Client.Social.Players;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Hub;

/// <summary>The bar at the top of the harbour: the player's name, level, experience, league and guild, and the other player in the fleet.</summary>
public sealed class TopBar : Behaviour
{
    private const float NoticeSeconds = 2.75f;
    private const float FadeSpeed = 4;

    /// <summary>The least width for the guild's name, and the width of the frame around it.</summary>
    private const float MinGuildWidth = 150, GuildFrameWidth = 42;

    [Bound] private Label m_captainName = null!;
    [Bound] private Label m_captainLevel = null!;
    [Bound] private Label? m_guild;
    [Bound] private SceneObject? m_guildFrame;
    [Bound] private Label? m_infamy;
    [Bound] private Image? m_leagueIcon;
    [Bound] private TextLocalizer? m_leagueName;
    [Bound] private Label m_xpText = null!;
    [Bound] private Label m_peerName = null!;
    [Bound] private RectTransform m_background = null!;
    [Bound] private RectTransform m_current = null!;
    [Bound] private CaptainIcon? m_captainIcon;
    [Bound] private SceneObject m_fleet = null!;
    [Bound] private MultiImage m_fleetIcon = null!;
    [Bound] private ControlGroup m_fleetFormedNotification = null!;
    [Bound] private ControlGroup m_fleetDisbandedNotification = null!;
    [Bound] private PlayerLabel m_fleetFormedNotificationPlayerLabel = null!;
    [Bound] private TextLocalizer m_fleetDisbandedText = null!;
    [Bound] private SceneObject? m_vipBadge;
    private float m_currentFloat, m_currentVelocity;
    private uint m_xp, m_xpMax, m_previousCaptainLevel;
    private bool m_isMaxLevel;
    private Notice m_formed = null!, m_disbanded = null!;
    private Routine? m_refresh;

    protected override void OnCreate() => (m_formed, m_disbanded) = (new Notice(m_fleetFormedNotification), new Notice(m_fleetDisbandedNotification));

    protected override void OnEnable()
    {
        this.Listen(PlayerName.NameChanged, Refresh);
        this.Listen(Captain.OnInfamyChanged, Refresh);
        this.Listen(Captain.OnBadgeChanged, Refresh);
        this.Listen(Account.Current.OnPremiumChanged, Refresh);
        this.Listen(Captain.OnCaptainLevelChanged, Refresh);
        this.Listen(CrewTalents.OnTalentsChanged, Refresh);
        this.Listen(GroupController.OnGroupJoined, GroupChanged);
        this.Listen(GroupController.OnGroupLeft, GroupChanged);
        this.Listen(FleetController.OnFleetStatusChanged, OnFleetStatusChanged);
        Refresh();
        SetupFleetStatus();
    }

    public void GroupChanged(GroupInfo groupInfo) => Refresh();

    /// <summary>Updates the bar, as soon as the harbour is shown. Notices stay.</summary>
    public void Refresh()
    {
        // An earlier listener of the same event may have hidden the harbour. When that is shown again, so is everything here.
        if (!IsOn)
            return;
        m_refresh?.Stop();
        m_refresh = StartRoutine(RefreshWhenReady());
    }

    private IEnumerator RefreshWhenReady()
    {
        yield return Wait.Until(() => Account.Current.IsMapShown);
        yield return ShowNow();
    }

    /// <summary>Updates the bar at once, and then lets the experience count up.</summary>
    internal IEnumerator ShowNow()
    {
        ShowCaptain();
        while (Animate())
            yield return null;
    }

    private void ShowCaptain()
    {
        var level = Captain.Level;
        // After a level-up the bar fills from empty.
        if (m_previousCaptainLevel < level)
            m_currentFloat = m_currentVelocity = 0;
        m_previousCaptainLevel = level;
        m_captainName.Text = PlayerName.Name;
        m_captainLevel.Text = level.ToString(CultureInfo.InvariantCulture);
        m_isMaxLevel = CaptainCurve.IsCaptainMaxLevel(level);
        (m_xp, m_xpMax) = m_isMaxLevel ? (100, 100) : (CaptainCurve.CaptainXP(Captain.XP, level), CaptainCurve.CaptainXPMax(level));
        m_captainIcon?.Prepare(Captain.Badge);
        if (m_vipBadge != null)
            m_vipBadge.Active = Account.Current.IsPremium();
        ShowGuild(GroupController.Instance?.GuildInfo?.properties);
        ShowLeague();
    }

    /// <summary>Shows the guild's name, or only its tag if the player's name leaves too little space.</summary>
    private void ShowGuild(Data.Group.Properties? guild)
    {
        m_guildFrame?.Active = guild != null;
        if (m_guild == null || m_guildFrame == null || guild == null)
            return;
        var space = m_captainName.Object.Parent!.Rect.Width - MinGuildWidth;
        var name = MathF.Min(m_captainName.PreferredWidth, space);
        m_captainName.Require<LayoutElement>().MinWidth = name;
        m_guild.Text = PlayerName.Format(guild.name, guild.tag);
        if (m_guild.PreferredWidth > space - name + MinGuildWidth - GuildFrameWidth)
            m_guild.Text = $"[{guild.tag}]";
    }

    private void ShowLeague()
    {
        if (m_infamy != null)
            m_infamy.Text = StringUtils.FormatInfamy(Captain.Infamy);
        if (LeagueTierRow.ForInfamy(Captain.EffectiveInfamy) is not { } league)
            return;
        if (m_leagueName != null)
            m_leagueName.TextID = league.Name;
        if (m_leagueIcon != null)
            UIUtils.SetSprite(m_leagueIcon, league.Icon);
    }

    /// <summary>Moves the experience bar a little. False when it has reached its value.</summary>
    private bool Animate()
    {
        m_currentFloat = SmoothDamp.Step(m_currentFloat, m_xp, ref m_currentVelocity, 0.3f, GameTime.Delta);
        var shown = (uint)MathF.Round(Math.Max(0, m_currentFloat));
        var width = m_background.Width;
        BarMask.Set(m_current, RectEdge.Left, m_xpMax == 0 ? 0 : width * Math.Clamp(m_currentFloat / m_xpMax, 0, 1), width);
        m_xpText.SetText(() => m_isMaxLevel ? Localization.Instance.Get("MT_ITEM_SHOP_MAX")
            : $"{StringUtils.ToStringWithThousandSeparators(shown)} / {StringUtils.ToStringWithThousandSeparators(m_xpMax)}");
        return shown != m_xp;
    }

    /// <summary>Shows the other player in the fleet, if there is one, without a notice.</summary>
    public void SetupFleetStatus()
    {
        EndNotice(m_formed);
        EndNotice(m_disbanded);
        ShowPeer(FleetController.Instance?.FleetPeer);
    }

    private void ShowPeer(MemberInfo? peer)
    {
        m_fleet.Active = peer != null;
        if (peer == null)
            return;
        m_fleetIcon.SetSprite(0);
        m_fleetIcon.Require<Graphic>().FadeOpacity(1, 0);
        m_peerName.FadeOpacity(1, 0);
        m_peerName.Text = peer.name;
        m_fleetFormedNotificationPlayerLabel.Prepare(peer);
        m_fleetDisbandedText.SetTextAndArguments("FLEET_DISBANDED", peer.name);
    }

    public void OnFleetStatusChanged(uint userId, FleetController.FleetStatus status, FleetController.RemoveReason? removeReason)
    {
        if (!IsOn)
            return;
        if (status == FleetController.FleetStatus.INVITE_REMOVED && removeReason is FleetController.RemoveReason.REJECT or FleetController.RemoveReason.OFFLINE)
        {
            EndNotice(m_disbanded);
            m_fleetDisbandedText.SetTextAndArguments("FLEET_DECLINED", KnownPlayers.KnownUserNames.GetValueOrDefault(userId));
            m_disbanded.Routine = StartRoutine(ShowNotice(m_disbanded.Group));
            return;
        }
        if (status is not (FleetController.FleetStatus.FLEET_CREATED or FleetController.FleetStatus.IN_FLEET_TOGETHER or FleetController.FleetStatus.FLEET_REMOVED))
            return;
        // There are two events for a new fleet. The second one must not end the notice of the first.
        if (status != FleetController.FleetStatus.IN_FLEET_TOGETHER)
            EndNotice(m_formed);
        EndNotice(m_disbanded);
        if (status == FleetController.FleetStatus.FLEET_REMOVED)
        {
            m_fleetIcon.SetSprite(1);
            m_disbanded.Routine = StartRoutine(Leave(removeReason == FleetController.RemoveReason.DISBAND_BY_OTHER));
            return;
        }
        ShowPeer(FleetController.Instance?.FleetPeer);
        if (status == FleetController.FleetStatus.FLEET_CREATED)
            m_formed.Routine = StartRoutine(ShowNotice(m_formed.Group));
    }

    private static void EndNotice(Notice notice)
    {
        notice.Routine?.Stop();
        notice.Group.Object.Active = false;
    }

    private static IEnumerator ShowNotice(ControlGroup notice)
    {
        notice.Object.Active = true;
        notice.Opacity = 1;
        yield return Wait.Seconds(NoticeSeconds);
        for (var opacity = 1f; opacity >= 0; opacity -= FadeSpeed * GameTime.Delta)
        {
            notice.Opacity = opacity;
            yield return Wait.EndOfFrame;
        }
        notice.Object.Active = false;
    }

    /// <summary>Hides the other player after the fleet has ended. Shows a notice only if they have ended it.</summary>
    private IEnumerator Leave(bool showsNotice)
    {
        if (showsNotice)
            yield return ShowNotice(m_disbanded.Group);
        else
            yield return Wait.Seconds(NoticeSeconds);
        m_fleetIcon.Require<Graphic>().FadeOpacity(0, 2);
        m_peerName.FadeOpacity(0, 2);
    }

    /// <summary>A notice below the bar, and the routine that shows and hides it.</summary>
    private sealed class Notice(ControlGroup group)
    {
        public readonly ControlGroup Group = group;
        public Routine? Routine;
    }
}
