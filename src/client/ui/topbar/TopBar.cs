/*
 * Shows the local captain's data and, apart from that, the mate in the fleet with its notices.
 * Changes of name, infamy, badge, premium or level call Refresh, which waits for the map, writes
 * the texts through ShowCaptain and then moves the experience bar frame by frame. ShowFleet and
 * EndFleet run the notices in a routine of their own, m_notice, so a refresh doesn't cut them
 * short. Both end the earlier notice before they begin another.
 */
using System.Collections;
using System.Globalization;
using Zorth.Battle;
using Zorth.Engine;
using Zorth.Meta;
using Zorth.Startup;
using Zorth.Tables;

namespace Zorth.UI;

/// <summary>The local captain over the harbour: name, level, experience, league, guild, and the mate to sail with.</summary>
public sealed class TopBar : Behaviour
{
    private const float NoticeSeconds = 2.75f;
    /// <summary>
    /// Opacity lost per second, so a notice takes a quarter of a second to fade.
    /// </summary>
    private const float FadesASecond = 4;

    [Bound] private Label m_captainName = null!;
    [Bound] private Label m_captainLevel = null!;
    [Bound] private Label? m_guild;
    [Bound] private SceneObject? m_guildFrame;
    [Bound] private Label? m_infamy;
    [Bound] private Image? m_leagueIcon;
    [Bound] private TextLocalizer? m_leagueName;
    [Bound] private Label m_xpText = null!;
    [Bound] private Label? m_peerName;
    [Bound] private RectTransform m_background = null!;
    [Bound] private RectTransform m_current = null!;
    [Bound] private CaptainIcon? m_captainIcon;
    [Bound] private MultiImage? m_fleetIcon;
    [Bound] private ControlGroup? m_fleetFormedNotification;
    [Bound] private ControlGroup? m_fleetDisbandedNotification;
    [Bound] private TextLocalizer? m_fleetFormedText;
    [Bound] private TextLocalizer? m_fleetDisbandedText;
    [Bound] private SceneObject? m_vipBadge;
    private float m_currentFloat, m_currentVelocity;
    /// <summary>
    /// The previous level starts at 0, so the bar also fills from empty when a captain is first
    /// shown.
    /// </summary>
    private uint m_xp, m_xpMax, m_previousCaptainLevel;
    private bool m_isMaxLevel;
    private Routine? m_refresh, m_notice;

    protected override void OnEnable()
    {
        PlayerName.NameChanged.AddListener(Refresh);
        AppController.OnInfamyChanged.AddListener(Refresh);
        AppController.OnBadgeChanged.AddListener(Refresh);
        InstanceController.OnPremiumChanged.AddListener(Refresh);
        CrewController.OnCaptainLevelChanged.AddListener(Refresh);
        Refresh();
        // Enabling clears the mate and any notice left over; whoever knows of a fleet has to call
        // ShowFleet again afterwards.
        ShowFleet(null);
    }

    protected override void OnDisable()
    {
        PlayerName.NameChanged.RemoveListener(Refresh);
        AppController.OnInfamyChanged.RemoveListener(Refresh);
        AppController.OnBadgeChanged.RemoveListener(Refresh);
        InstanceController.OnPremiumChanged.RemoveListener(Refresh);
        CrewController.OnCaptainLevelChanged.RemoveListener(Refresh);
    }

    /// <summary>Shows everything anew, once the harbour is there. A notice under way goes on.</summary>
    public void Refresh()
    {
        // Events can come in quick succession. Stopping the earlier routine leaves just one that
        // moves the bar.
        m_refresh?.Stop();
        m_refresh = StartRoutine(RefreshWhenReady());
    }

    private IEnumerator RefreshWhenReady()
    {
        yield return Wait.Until(() => InstanceController.Instance is { ShowMapReceived: true });
        yield return ShowNow();
    }

    /// <summary>
    /// Writes the texts in its first step and then yields once a frame until the bar has arrived.
    /// It doesn't wait for the map; RefreshWhenReady does that first.
    /// </summary>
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
        // At the highest level 100 of 100 gives a full bar, and Animate shows a localized word in
        // place of these numbers.
        m_isMaxLevel = CaptainCurve.IsCaptainMaxLevel(level);
        (m_xp, m_xpMax) = m_isMaxLevel ? (100, 100) : (CaptainCurve.CaptainXP(level), CaptainCurve.CaptainXPMax(level));
        m_captainIcon?.Prepare(Captain.Badge);
        if (m_vipBadge != null)
            m_vipBadge.Active = InstanceController.IsPremium();
        if (m_guild != null)
            m_guild.Text = PlayerName.Tag ?? "";
        if (m_guildFrame != null)
            m_guildFrame.Active = !string.IsNullOrEmpty(PlayerName.Tag);
        ShowLeague();
    }

    private void ShowLeague()
    {
        if (m_infamy != null)
            m_infamy.Text = StringUtils.FormatInfamy(Captain.Infamy);
        // Finds the tier with the highest minimum that the effective infamy reaches, whatever the
        // order of the rows. With minimums 0, 400 and 800 and an infamy of 650 it is the one at
        // 400. Between equal minimums the later row wins.
        LeagueTierRow? league = null;
        foreach (var tier in StaticData.LeagueTiers)
        {
            if (tier.MinInfamy <= Captain.EffectiveInfamy && (league == null || tier.MinInfamy >= league.MinInfamy))
                league = tier;
        }
        // Below every minimum, the name and icon stay as they were.
        if (league == null)
            return;
        if (m_leagueName != null)
            m_leagueName.TextID = league.Name;
        if (m_leagueIcon != null)
            UIUtils.SetSprite(m_leagueIcon, league.Icon);
    }

    /// <summary>Moves the bar on; false when it has arrived.</summary>
    private bool Animate()
    {
        m_currentFloat = SmoothDamp.Step(m_currentFloat, m_xp, ref m_currentVelocity, 0.3f, GameTime.Delta);
        // The value is kept from going below 0, as a negative number has no place in a uint.
        var shown = (uint)MathF.Round(Math.Max(0, m_currentFloat));
        var width = m_background.Width;
        // A maximum of 0 gives an empty bar instead of a division by zero. With 250 of 1000 and a
        // width of 300, the bar is 75 wide.
        BarMask.Set(m_current, RectEdge.Left, m_xpMax == 0 ? 0 : width * Math.Clamp(m_currentFloat / m_xpMax, 0, 1), width);
        m_xpText.Text = m_isMaxLevel ? Localization.Instance.Get("MT_ITEM_SHOP_MAX")
            : $"{StringUtils.ToStringWithThousandSeparators(shown)} / {StringUtils.ToStringWithThousandSeparators(m_xpMax)}";
        // Compares the rounded number, so the movement ends once it is within about half a point,
        // not only on an exact match.
        return shown != m_xp;
    }

    /// <summary>Shows the mate that the player sails with; null without one.</summary>
    /// <param name="justFormed">Tells it with a notice.</param>
    public void ShowFleet(string? peer, bool justFormed = false)
    {
        // Also stops a fade that EndFleet started, which would otherwise hide the new mate's icon
        // and name.
        EndNotice();
        foreach (var part in (Component?[])[m_fleetIcon, m_peerName])
        {
            if (part != null)
                part.Object.Active = peer != null;
        }
        if (peer == null)
            return;
        m_fleetIcon?.SetSprite(0);
        // Makes the icon opaque again, since the end of an earlier fleet may have faded it to 0;
        // the name below needs the same.
        m_fleetIcon?.Get<Graphic>()?.FadeOpacity(1, 0);
        m_fleetFormedText?.SetArguments(peer);
        m_fleetDisbandedText?.SetArguments(peer);
        if (m_peerName != null)
        {
            m_peerName.Text = peer;
            m_peerName.FadeOpacity(1, 0);
        }
        if (justFormed)
            m_notice = StartRoutine(Notice(m_fleetFormedNotification, false));
    }

    /// <summary>The mate is gone; if that was his doing, a notice tells it.</summary>
    public void EndFleet(bool byOther)
    {
        EndNotice();
        // The icon changes at once, while the mate's name stays until Notice fades both. Without a
        // notice to show, the routine still waits the same time before that fade.
        m_fleetIcon?.SetSprite(1);
        m_notice = StartRoutine(Notice(byOther ? m_fleetDisbandedNotification : null, true));
    }

    private void EndNotice()
    {
        m_notice?.Stop();
        // A stopped Notice doesn't reach its own last lines, so the notices are hidden here.
        foreach (var notice in (ControlGroup?[])[m_fleetFormedNotification, m_fleetDisbandedNotification])
        {
            if (notice != null)
                notice.Object.Active = false;
        }
    }

    private IEnumerator Notice(ControlGroup? notice, bool fadeFleet)
    {
        if (notice != null)
        {
            notice.Object.Active = true;
            notice.Opacity = 1;
        }
        yield return Wait.Seconds(NoticeSeconds);
        // At 60 frames a second each step takes off about 0.07, which makes some 15 frames.
        // Without a notice the loop ends before its first step.
        for (var opacity = 1f; notice != null && opacity >= 0; opacity -= FadesASecond * GameTime.Delta)
        {
            notice.Opacity = opacity;
            yield return Wait.EndOfFrame;
        }
        // The loop leaves off at the last opacity that isn't negative, which may be a little above
        // 0, so the object is switched off as well.
        if (notice != null)
            notice.Object.Active = false;
        if (!fadeFleet)
            yield break;
        m_fleetIcon?.Get<Graphic>()?.FadeOpacity(0, 2);
        m_peerName?.FadeOpacity(0, 2);
    }
}
